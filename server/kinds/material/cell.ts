import {DictCodes} from '@/core/enums'
import {ref} from '../../store/fields'

/**
 * A colour and size of a garment. They were chosen when the style got them: what is made, sent, sold or counted in them
 * goes on, though they were disabled since.
 */
export const garmentCell = (options: {key?: true; once?: true} = {}) => ({
  spec1Id: ref('dict', {of: DictCodes.Color, need: '颜色', retired: true, ...options}),
  spec2Id: ref('dict', {of: DictCodes.Size, need: '尺码', retired: true, ...options}),
})
