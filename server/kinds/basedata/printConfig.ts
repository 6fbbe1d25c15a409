import {code, int, json, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

const bluetooth = 1
export const printProgram = 4

/** How one user prints: on a printer beside the phone, or through the print program on a PC. */
export const printConfig = record({
  title: '打印配置',
  fields: {
    /** The user. Configurations are his, whatever phone he holds. */
    clientDeviceNo: ref('staff', {computed: true}),
    connectTypeId: code({[bluetooth]: '蓝牙直连', [printProgram]: 'PC打印程序'}, {need: '连接方式'}),
    printChannelId: int(),
    printerTypeId: int(),
    scene: text(),
    /** The number by which the PC's print program is found. */
    code: text(),
    params: json<{proxyId?: string; name?: string; mac?: string; printerMac?: string}>({asText: true}),
  },
  flags: {1: '有效', [-1]: '已删除'},
})

printConfig.rules = {
  work(config, _lines, books) {
    const {userId} = books.who
    const others = books.where('printConfig', {clientDeviceNo: userId, connectTypeId: config.connectTypeId, flag: 1})
    if (others.some(other => other.id !== config.id)) throw new Refusal('已有这种打印配置，请直接修改它')
    config.clientDeviceNo = userId
    // An emptied number is left out of what is sent, here and in `params`.
    if (config.connectTypeId === printProgram) config.code = config.params?.proxyId || null
  },
}
