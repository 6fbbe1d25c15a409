import {openLayer} from '@/component/dialogs/overlay/layers'
import type {Processor} from './processorChooseStore'
import {type ProcessorChooseProps, ProcessorChooseView} from './processorChooseView'

export {type Processor, ProcessorType} from './processorChooseStore'
export {ProcessorChooseView} from './processorChooseView'

/** Asks who does a process. Undefined when the sheet is closed without a choice. */
export const pickProcessor = (
  props: Pick<ProcessorChooseProps, 'processId' | 'processItem' | 'excludeId' | 'isRead' | 'hasDisabled'> = {},
) => openLayer<Processor>(close => <ProcessorChooseView {...props} selectHandler={close} />, {maskClosable: false})
