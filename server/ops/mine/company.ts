/*
 * Reads and saves the factory's name and picture, tells the app of a newer package, and answers
 * the calls for trial data and the advert. The factory is taken from the signed-in user, never
 * from the request. Upgrade and advert both come from the notices of the house.
 */
import {isNewer} from '../../outside/notices'
import {everyone, generalManager, type Operations} from '../../request/operation'
import {picture} from '../../store/captions'
import {sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import {textFrom} from '../../store/wire'

type Factory = {id: number; tenantName: string; headImgId: string}

export const companyOperations = {
  'qz-fact-erp-company-info-get': {
    right: everyone,
    run(_sent, {db, who}) {
      // Without a row all fields stay undefined, and the answer is still an object.
      const {id, tenantName, headImgId} =
        db.get<Partial<Factory>>(sql`select * from factory where id = ${who.factoryId}`) ?? {}
      return {
        tenantId: id,
        companyName: tenantName,
        ...(headImgId && {headDocId: headImgId, qzDocCaptions: {headDocId: [picture(headImgId, who)]}}),
      }
    },
  },
  /** An empty name or picture stays as it was: the form can replace the picture but not take it away. */
  'qz-fact-erp-company-info-save': {
    right: generalManager,
    run(sent, {db, who}) {
      const [name, logo] = [textFrom(sent.text('companyName'), '企业名称'), sent.text('headDocId')]
      // The picture has to be a file of this same factory; without a new picture there is nothing
      // to look up.
      const isOwn = !logo || db.get(sql`select 1 from file where id = ${logo} and factoryId = ${who.factoryId}`)
      if (!isOwn) throw new Refusal('图片不存在，请重新上传')
      db.run(sql`update factory set tenantName = iif(${name} = '', tenantName, ${name}),
        headImgId = iif(${logo} = '', headImgId, ${logo}) where id = ${who.factoryId}`)
    },
  },

  'qz-fact-erp-checkUpgrade': {
    right: everyone,
    run(sent, {house, who}) {
      const {upgrade} = house.notices()
      if (!upgrade || !isNewer(upgrade.version, sent.text('productVersion'))) return {}
      // Any product code that doesn't end in "iOS", in whatever case, counts as Android.
      const key = /iOS$/i.test(sent.text('productCode')) ? 'iosupgradeurl' : 'androidupgradeurl'
      const {[key]: url, version, content, noticemethod} = upgrade
      if (!url) return {}
      // A package that lies here is fetched where the phone has asked.
      const address = /^[a-z-]+:/i.test(url) ? url : who.address + url
      // The address goes out under the key it was found by, so a phone gets only the one for its
      // own system.
      return {upgradeBean: {version, content, noticemethod, [key]: address}}
    },
  },
  'qz-fact-erp-switchToTestModel': {
    right: everyone,
    // Going over to trial data is refused with a message, while the way back succeeds and does
    // nothing.
    run() {
      throw new Refusal('这里没有体验数据，您看到的都是正式数据')
    },
  },
  'qz-fact-erp-switchToFormalModel': {right: everyone, run() {}},
  'qz-market-getExamUrl': {right: everyone, run: (_sent, {house}) => house.notices().advert},
} satisfies Operations
