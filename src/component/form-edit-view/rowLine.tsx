import {DividerLineH} from '@/component/divider-line'
import {r} from '@/component/theme'

/** Begins where the titles begin. */
export const RowLine = () => <DividerLineH style={{marginLeft: r(12)}} />
