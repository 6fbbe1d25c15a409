export const noShop = '请选择禾帆门店，因为选择了入库到禾帆'

/** What is good goes on to a shop of the linked account set at once. */
export const toShop = ({id, name}: {id: unknown; name: string}) => ({
  autoMoveToHfn: 1,
  remoteInvId: id,
  remoteInvName: name,
})
