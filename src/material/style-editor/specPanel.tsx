/*
 * Draws the chosen colours or sizes as a required cell with their count and, once there are some,
 * a grid of tiles below it. It observes the store's lists, so it follows a new choice by itself,
 * and a press is only passed on to onPress.
 */
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {TileGrid} from '@/component/choosers/tile-grid'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import type {MatEditStore} from './styleStore'

type Props = {store: MatEditStore; of: 'spec1Ids' | 'spec2Ids'; onPress: () => void}

/** A style's colours or sizes: how many, and which; for knitwear what a garment of each size weighs. */
export const SpecPanel = observer(({store, of, onPress}: Props) => {
  const isSize = of === 'spec2Ids'
  const specs = isSize ? store.sizes : store.colors
  // Colours get an empty map, so a colour whose id equals that of a size never shows that size's
  // weight.
  const weights = isSize && store.isKnit ? store.weights : {}
  return (
    <View>
      <FormEditCell
        isRequired
        title={store.itemPropsForKey(of, 'title')}
        value={specs.length ? `${specs.length}个` : ''}
        onValueClick={onPress}
      />
      {specs.length > 0 && (
        <View style={{paddingHorizontal: r(12)}}>
          <TileGrid
            tiles={specs.map(({id, name}) => ({
              key: id,
              name,
              note: weights[id] ? `(${weights[id]}g)` : undefined,
            }))}
          />
        </View>
      )}
    </View>
  )
})
