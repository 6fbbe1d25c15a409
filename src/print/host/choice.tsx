/*
 * Two form rows that spare their callers the shape of the form items: `Choice` turns type and name
 * into the id and title its renderer takes and hands back the chosen type, while `OnOff` passes a
 * boolean through. The title doubles as the item's key.
 */
import {renderQuickChoose, renderSwitch} from '@/component/forms/form-edit-view'
import {getFormItem} from '@/component/forms/form-store'

type Option = {type: string; name: string}
type Props = {title: string; value?: string; options: readonly Option[]; onChoose: (type: string) => void}

/** A row whose few options stand in it. */
export const Choice = ({title, value, options, onChoose}: Props) =>
  renderQuickChoose({
    item: getFormItem({
      key: title,
      title,
      paramValue: value,
      quickChooseData: options.map(({type, name}) => ({id: type, title: name})),
    }),
    onChoose: ({id}) => onChoose(id),
    showSeperateLine: false,
  })

export const OnOff = ({title, isOn, onChange}: {title: string; isOn: boolean; onChange: (isOn: boolean) => void}) =>
  renderSwitch({item: getFormItem({key: title, title, paramValue: isOn}), onChange, showSeperateLine: false})
