import {openLayer} from '@/component/dialogs/overlay/layers'
import {type AlertButton, type AlertProps, AlertView} from './alertView'

export type AlertOptions = AlertProps & {
  /** Whether a tap beside the card closes it; no button then runs. */
  maskClosable?: boolean
  /** Does not pile up when the same thing is said again. */
  unique?: boolean
  /** When it has nothing more to say: it then goes by itself. */
  until?: Promise<unknown>
}

/** Settles when the dialog has gone and the pressed button's handler has run. */
async function show(alertType: 'default' | 'input', {maskClosable = true, unique, until, ...alert}: AlertOptions) {
  const chosen = await openLayer<{button: AlertButton; text?: string}>(
    close => {
      void until?.then(() => close())
      return <AlertView {...alert} alertType={alertType} onChoose={(button, text) => close({button, text})} />
    },
    {edge: 'center', maskClosable, backClosable: false, unique: unique ? `${alert.title} ${alert.message}` : undefined},
  )
  try {
    await chosen?.button.onPress?.(chosen.text)
  } catch (error) {
    qxlog(`dialog "${alert.title}": ${error}`)
  }
}

export const AlertModal = {
  alert: (options: AlertOptions) => show('default', options),
  alertInput: (options: AlertOptions) => show('input', options),
}
