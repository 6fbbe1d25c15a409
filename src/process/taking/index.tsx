import {PrimaryButton} from '@/component/basics/primary-button'
import {busy} from '@/component/dialogs/busy'
import {leaveLayer, topLayer} from '@/component/dialogs/overlay/layers'
import {type Id, ifWanted} from '@/component/screens/edit-screen'
import {editSheet, tabSheet} from '@/component/screens/edit-sheet'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {offerNewNeeds} from '@/material'
import {PrintApi} from '@/print/printApi'
import {printConfigId} from '../printing'
import {Materials} from './materials'
import {TakeMaterialStore, type TakingParams} from './takeMaterialStore'

/** What is new takes the place of the plan's own lines. */
async function checkNeeds(store: TakeMaterialStore, read: typeof busy) {
  const changed = await read(store.checkFabricChanged, {quiet: true})
  if (changed?.value) await offerNewNeeds(store.isAccessories ? '辅料' : '面料', store.updateFabricChangedData)
}

async function print(billId: Id, isAccessories: boolean) {
  const configId = printConfigId()
  if (!configId) return
  const api = new PrintApi()
  const bill = {printConfigId: configId, billId}
  await ifWanted('保存成功，是否打印?', () =>
    isAccessories ? api.printAccessoriesTakenBill(bill) : api.printFabricTakenBill(bill),
  )
}

const takingOf = (isAccessories: boolean) =>
  editSheet<TakeMaterialStore, true, TakingParams>(TakeMaterialStore, {
    title: '',
    setUp({store, params}) {
      store.setUp(params, isAccessories)
      store.handleValueChange = ({key}) => busy(() => store.follow(key))
    },
    opened({store, params}, read) {
      if (!params.isBack) return checkNeeds(store, read)
    },
    below: ({store}) => <Materials store={store} />,
    foot: ({store, params: {onPurchase}}) =>
      store.canPurchase &&
      onPurchase && (
        <PrimaryButton
          plain
          title={`${store.materialName}采购`}
          onPress={() => leaveLayer(topLayer(), () => onPurchase(isAccessories, store.rule))}
          containerStyle={{flex: 1}}
        />
      ),
    save: ({store}) => (store.isBack ? '退料入库' : '领料出库'),
    saved: '操作成功',
    result: () => true,
    after: ({data}) => print(data.id, isAccessories),
  })

const [fabric, accessories] = [takingOf(false), takingOf(true)]

/** Issues the material of a plan, or takes back what is left of it. */
export function takeMaterial(params: TakingParams) {
  const verb = params.isBack ? '退' : '领'
  const open = tabSheet<TakingParams, true>([
    {title: `${verb}${useGlobalData(BizParamsStore).mainMaterialName}`, sheet: fabric},
    {title: `${verb}辅料`, sheet: accessories},
  ])
  return open(params)
}
