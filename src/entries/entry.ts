import type {LucideIcon} from 'lucide-react-native'
import type {ScreenNames} from '@/component/screens/screen'

/** A way into a screen, as the home, workbench and Mine tabs list theirs. */
export type Entry = {key: string; title: string; icon: LucideIcon; screen: keyof ScreenNames; param?: object}
