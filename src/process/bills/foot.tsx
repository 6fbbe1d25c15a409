import {PrimaryButton} from '@/component/basics/primary-button'

type Props = {onPrint?: () => unknown; onEdit?: () => unknown}

/** What can be done with a bill; nothing where it offers neither. */
export const billFoot = ({onPrint, onEdit}: Props) =>
  (onPrint || onEdit) && (
    <>
      {onPrint && <PrimaryButton plain title="打印" onPress={onPrint} containerStyle={{flex: 1}} />}
      {onEdit && <PrimaryButton title="编辑" onPress={onEdit} containerStyle={{flex: 2}} />}
    </>
  )
