/*
 * Picks a client and a style of the same factory at random and saves one `orderDemand` for each
 * size, all in one colour, with 5 to 34 pieces each. It runs in one transaction, so an error at
 * one size leaves no part of the order behind.
 */
import {serverOf} from '../people/sessions'
import type {House} from '../request/operation'
import {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {sql} from '../store/db'
import {idsIn} from '../store/fields'
import {Refusal} from '../store/refusal'
import {today} from '../time'

/**
 * Stands in for the shops of clients, which are another edition: one of them orders a style, which it calls by a name of
 * its own. Answers who has ordered what.
 */
export function placeShopOrder(house: House): string {
  const {db} = house
  return db.transaction(() => {
    // The draw is among pairs: a factory with 3 such clients and 4 such styles has 12 chances.
    const chosen = db.get(sql`select style.id styleId, client.id clientId, client.factoryId
      from client join style on style.factoryId = client.factoryId
      where client.flag = 1 and style.flag = 1 order by random() limit 1`)
    if (!chosen) throw new Refusal('还没有客户和款号，请先在APP中添加')
    // Opened only now, because the factory is known from the draw.
    const books = new Books(house, serverOf(chosen.factoryId))
    const client = books.find('client', chosen.clientId)
    const {label, name, spec1Ids, spec2Ids} = books.find('style', chosen.styleId)
    const [color = 0] = idsIn(spec1Ids).sort(() => Math.random() - 0.5)
    const sizes = idsIn(spec2Ids)
    // Colours and sizes are both entries of `dict`, so one lookup names them all.
    const names = namesOf(db, 'dict', [color, ...sizes])
    const goods = {partnerSpuCode: `MD-${label}`, partnerSpuName: name, partnerSpec1Name: names.get(color)}
    for (const size of sizes)
      books.save('orderDemand', {
        mainBean: {
          ...goods,
          clientId: client.id,
          partnerSpec2Name: names.get(size),
          num: 5 + Math.floor(Math.random() * 30),
          partnerOrderDate: today(),
        },
      })
    return `${client.name}：${goods.partnerSpuCode} ${name} ${goods.partnerSpec1Name}`
  })
}
