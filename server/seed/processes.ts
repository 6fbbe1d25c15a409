/*
 * Seeds the production steps by copying them from templates, then saves three flows that string
 * those steps together. The steps must be there first, because a flow's details find them by name.
 */
import {processTemplates} from '../fixed/processTemplates'
import type {Example} from './example'

const copied = ['裁剪', '印花', '绣花', '车缝', '锁眼钉扣', '整烫', '包装', '横机织片', '套口', '缩绒']

/**
 * A step's position becomes its showOrder: in 印花卫衣, 裁剪 gets 0 and 包装 gets 4.
 */
const flows: Record<string, string[]> = {
  毛衫全流程: ['横机织片', '套口', '缩绒', '整烫', '包装'],
  印花卫衣: ['裁剪', '印花', '车缝', '整烫', '包装'],
  梭织衬衫: ['裁剪', '车缝', '锁眼钉扣', '整烫', '包装'],
}

export function processes({ask, save, id}: Example) {
  // The newest stands first in the list, so the first step is entered last.
  for (const name of copied.toReversed()) {
    const processTemplateId = processTemplates.find(template => template.name === name)?.id
    ask('qz-fact-erp-mat-process-copyProcessFromTemplate', {processTemplateId})
  }
  for (const [name, steps] of Object.entries(flows))
    save('qz-fact-erp-produce-process-flow-saveFull', {
      mainBean: {name},
      details: steps.map((step, showOrder) => ({processId: id('process', step), showOrder})),
    })
}
