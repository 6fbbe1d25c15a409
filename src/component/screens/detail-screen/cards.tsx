import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {voidedMark} from '@/component/lists/bill-list-item-view/state'
import {ProductLine} from '@/component/pictures/product-line'
import {told} from '@/component/screens/screen'
import type {DetailStore} from './detailStore'
import {Facts} from './facts'
import {hasQuantity, QuantityTables} from './quantityTables'
import type {DetailAt, DetailCard, DetailCards, DetailTable} from './table'

const {colors} = DefaultTheme

type HeadProps<S> = {table: DetailTable<S>; at: DetailAt<S>}

/** What it is, how it stands, and what is known of it. */
export const Head = observer(<S extends DetailStore>({table, at}: HeadProps<S>) => {
  const {record} = at.store
  const {heading = '单据详情', state = () => voidedMark(record)} = table
  return (
    <Facts
      title={told(heading, at)}
      state={state(at)}
      about={table.about?.(at)}
      figures={table.figures?.(at)}
      rows={table.facts(at)}
      data={record}
    />
  )
})

type CardsProps<S> = {table: DetailCards<S>; at: DetailAt<S>}

export const Cards = observer(<S extends DetailStore>({table, at}: CardsProps<S>) => {
  const product = table.product?.(at)
  const tables = (table.tables?.(at) ?? []).filter(given => !!given).filter(hasQuantity)
  return (
    <>
      {(product || tables.length > 0) && (
        <TitledCard title={table.tablesTitle} side={table.tablesSide?.(at)}>
          {product && (
            <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
              <ProductLine product={product} />
            </View>
          )}
          <QuantityTables tables={tables} />
        </TitledCard>
      )}
      {table.lines &&
        at.store.lines.map((line, place) => (
          <Facts
            key={line.id ?? place}
            title={place ? undefined : table.lines?.title}
            rows={table.lines?.card(at) ?? []}
            data={line}
          />
        ))}
      {table.cards?.(at).map(
        (card, place) =>
          card && (
            <TitledCard key={place} {...card} bottom={12}>
              {card.body}
            </TitledCard>
          ),
      )}
      {table.below?.(at)}
    </>
  )
})

type CardProps = Omit<DetailCard, 'body'> & {
  /** The tables bring their own room below. */
  bottom?: number
  children: ReactNode
}

const TitledCard = ({title, side, more, bottom = 0, children}: CardProps) => (
  <Card style={{paddingTop: more ? 0 : 12, paddingBottom: children ? bottom : 0}}>
    {!!title && (
      <Pressable
        role={more && 'button'}
        aria-label={more && `${title} ${more.title}`}
        disabled={!more}
        onPress={more?.open}
        style={({pressed}) => [styles.head, more ? styles.opening : {flexWrap: 'wrap'}, pressed && styles.pressed]}
      >
        <Txt size={15} bold role="heading" style={styles.title}>
          {title}
        </Txt>
        {side}
        {more && (
          <>
            <Txt size={13} color={colors.tertiaryInfoColor}>
              {more.title}
            </Txt>
            <ChevronRight size={14} color={colors.arrowBackgroundColor} />
          </>
        )}
      </Pressable>
    )}
    {children}
  </Card>
)

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', columnGap: 8, paddingHorizontal: r(12), paddingBottom: 8},
  title: {flexGrow: 1, flexShrink: 1},
  opening: {minHeight: 44, paddingBottom: 0},
  pressed: {backgroundColor: colors.cardBackgroundColor},
})
