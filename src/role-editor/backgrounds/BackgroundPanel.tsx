import { ScrollView, View } from 'react-native';
import { PagingArrows } from '../profile/carousel/PagingArrows';
import { AddTile } from './AddTile';
import { BackgroundCard } from './BackgroundCard';
import type { BackgroundsLayout } from './backgroundsLayout';
import { CoverLabel } from './CoverLabel';
import { MAX_BACKGROUNDS, type useBackgroundList } from './useBackgroundList';
import type { useCardRow } from './useCardRow';

interface BackgroundPanelProps {
  layout: BackgroundsLayout;
  list: ReturnType<typeof useBackgroundList>;
  row: ReturnType<typeof useCardRow>;
  onAdd: () => void;
  /** Something else is in front, and hears the keys. */
  isCovered: boolean;
}

/** The pictures as a row of cards, with what can be done to the one in view. */
export function BackgroundPanel({ layout, list, row, onAdd, isCovered }: BackgroundPanelProps) {
  const { panel, card, cardTop, inset, gap, step } = layout;
  const { backgrounds, remove, setCover } = list;
  const count = backgrounds.length;
  const { scroller, position, onScroll, show } = row;
  const lastCard = count < MAX_BACKGROUNDS ? count : count - 1;

  return (
    <View
      className="overflow-hidden rounded-[28px] bg-surface"
      style={[panel, { boxShadow: '0 8px 28px rgba(90, 45, 60, 0.08)' }]}
    >
      <CoverLabel
        position={position}
        count={count}
        height={cardTop}
        onSetCover={() => {
          setCover(position);
          show(0);
        }}
      />
      <ScrollView
        ref={scroller}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={onScroll}
        snapToInterval={step}
        disableIntervalMomentum
        decelerationRate="fast"
        className="grow-0 web:snap-x web:snap-mandatory web:[scrollbar-width:none]"
        contentContainerStyle={{ paddingHorizontal: inset, gap }}
      >
        {backgrounds.map((uri, index) => (
          // The same picture may be there twice.
          <View key={`${index} ${uri}`} className="web:snap-center web:snap-always">
            <BackgroundCard
              uri={uri}
              place={`${index + 1}/${count}`}
              card={card}
              onDelete={() => {
                remove(index);
                show(Math.max(0, Math.min(position, count - 2)));
              }}
            />
          </View>
        ))}
        {count < MAX_BACKGROUNDS ? (
          <View className="web:snap-center web:snap-always">
            <AddTile layout={layout} isFirst={count === 0} onPress={onAdd} />
          </View>
        ) : null}
      </ScrollView>
      <View className="flex-1 flex-row items-center justify-center gap-1.5">
        {count > 1
          ? backgrounds.map((uri, index) => (
              <View
                key={`${index} ${uri}`}
                className={`h-2 w-2 rounded-full ${index === position ? 'bg-primary' : 'bg-text/20'}`}
              />
            ))
          : null}
      </View>
      {isCovered || lastCard === 0 ? null : (
        <PagingArrows onStep={(by) => show(Math.max(0, Math.min(position + by, lastCard)))} />
      )}
    </View>
  );
}
