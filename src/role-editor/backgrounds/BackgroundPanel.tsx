/*
 * Lays the background images out as a horizontal row that snaps to one card at a time, with a card
 * for adding images at the end while there is room. The parent owns the list, and this panel only
 * reports changes and then scrolls to the card that matters next. The centred `position` from
 * `useCentredCard` drives the cover control, the dots and the arrows, so they all follow the same
 * card.
 */
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useAppWidth } from '@/ui/kit';
import { PagingArrows } from '../profile/carousel/PagingArrows';
import { AddBackgroundCard } from './AddBackgroundCard';
import { BackgroundCard } from './BackgroundCard';
import { getBackgroundPanelLayout } from './backgroundsLayout';
import { CoverImageControl } from './CoverImageControl';
import { useCentredCard } from './useCentredCard';
import { usePickBackgrounds } from './usePickBackgrounds';

/**
 * At this count the card for adding images disappears. Below it, the picker is told how many
 * images still fit, for example 2 when there are 3.
 */
const MAX_BACKGROUNDS = 5;

interface BackgroundPanelProps {
  backgrounds: string[];
  /** Adds uploaded images at the end of the list. */
  onAdd: (urls: string[]) => void;
  onRemove: (index: number) => void;
  onSetCover: (index: number) => void;
  /** Whether a modal covers the panel. If so, the panel ignores the arrow keys. */
  isCovered: boolean;
}

/** A row of cards with the role's background images. The first image is the cover. */
export function BackgroundPanel({
  backgrounds,
  onAdd,
  onRemove,
  onSetCover,
  isCovered,
}: BackgroundPanelProps) {
  // The sizes are computed again whenever the window or the app's width changes.
  const layout = getBackgroundPanelLayout(useAppWidth(), useWindowDimensions().height);
  // `step` is the card's width plus the gap. The hook and `snapToInterval` must share it, or the
  // computed position would not match the card where the row stops.
  const { panel, card, cardTop, inset, gap, step } = layout;
  const count = backgrounds.length;
  const canAdd = count < MAX_BACKGROUNDS;
  // Includes the card for adding images, so `position` can equal `count`. With 0 images there is 1
  // card, and with 4 or 5 images there are 5.
  const cardCount = canAdd ? count + 1 : count;
  const { position, scrollToCard, scrollViewProps } = useCentredCard(cardCount, step);
  // `count` comes from a render before the new images were added, so it is the index of the first
  // new one: with 2 images, the new ones start at index 2.
  const pickPhotos = usePickBackgrounds((urls) => {
    onAdd(urls);
    // Show the first of the new images.
    scrollToCard(count);
  });

  return (
    <View
      className="overflow-hidden rounded-[28px] bg-surface"
      style={[panel, { boxShadow: '0 8px 28px rgba(90, 45, 60, 0.08)' }]}
    >
      <CoverImageControl
        position={position}
        count={count}
        height={cardTop}
        onSetCover={() => {
          onSetCover(position);
          // The chosen image moves to the front of the list, so the row follows it there.
          scrollToCard(0);
        }}
      />
      <ScrollView
        {...scrollViewProps}
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        snapToInterval={step}
        disableIntervalMomentum
        decelerationRate="fast"
        className="grow-0 web:snap-x web:snap-mandatory web:[scrollbar-width:none]"
        contentContainerStyle={{ paddingHorizontal: inset, gap }}
      >
        {backgrounds.map((uri, index) => (
          // The key contains the index, because the list may contain the same image twice.
          <View key={`${index} ${uri}`} className="web:snap-center web:snap-always">
            <BackgroundCard
              uri={uri}
              positionLabel={`${index + 1}/${count}`}
              cardStyle={card}
              onDelete={() => {
                onRemove(index);
                // `count` still includes the removed image, so `count - 2` is the last image that
                // remains. Deleting the last of 3 images at position 2 scrolls to 1. Deleting the
                // only image gives -1, which is raised to 0, the card for adding images.
                scrollToCard(Math.max(0, Math.min(position, count - 2)));
              }}
            />
          </View>
        ))}
        {canAdd ? (
          <View className="web:snap-center web:snap-always">
            <AddBackgroundCard
              layout={layout}
              hasNoBackgrounds={count === 0}
              onPress={() => void pickPhotos(MAX_BACKGROUNDS - count)}
            />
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
      {isCovered || cardCount === 1 ? null : (
        <PagingArrows
          onStep={(direction) =>
            scrollToCard(Math.max(0, Math.min(position + direction, cardCount - 1)))
          }
        />
      )}
    </View>
  );
}
