import {DividerLineH} from '@/component/basics/divider-line'
import {r} from '@/component/basics/theme'

/** Begins where the titles begin. */
export const RowLine = () => <DividerLineH style={{marginLeft: r(12)}} />
