import {code, text} from '../../store/fields'
import {record} from '../../store/kind'

/** The one account set of the shop edition to which a factory is linked. */
export const shopLink = record({
  title: '禾帆绑定',
  fields: {
    bizSn: text({need: '禾帆编号'}),
    bizUnitId: text({need: '账套'}),
    bizUnitName: text(),
    clientPhone: text(),
    /** Whether its styles have been copied. */
    isSynced: code({0: '未同步', 1: '已同步'}, {computed: true}),
    /** The suppliers there whose orders go to this factory, joined by commas. */
    providerIds: text(),
  },
  caption: 'bizUnitName',
})
