import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'

/**
 * Asks whether to buy or hand out by what the style takes now. Whoever wants that never goes on with the old needs only because an
 * answer was lost.
 */
export async function offerNewNeeds(material: '面料' | '辅料', take: () => Promise<unknown>) {
  const ask = (message: string, confirmTitle: string) =>
    alertConfirm(
      message,
      undefined,
      undefined,
      {title: `${material}修改提醒`, cancleTitle: '使用旧用量', confirmTitle},
      true,
    )
  if (!(await ask(`${material}用量信息已修改\n 确认是否按新用量信息进行操作`, '使用新用量'))) return
  while (!(await busy(take))) if (!(await ask('新用量还没有取到', '重试'))) return
}
