import { memo, useRef, useState } from 'react';
import { Pressable, Text, View, type GestureResponderEvent } from 'react-native';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { getContentKind, getSenderName } from '@/store/favorites';
import { Arrow } from '@/ui/icons';
import {
  Button,
  ContextMenu,
  formatListTimestamp,
  useMenuGestures,
  type PressPoint,
} from '@/ui/kit';
import { FavoriteCardBackground } from '../backgrounds/FavoriteCardBackground';
import { SenderAvatar } from '../cards/SenderAvatar';
import type { SingleOpenRowController } from './createSingleOpenRowController';
import { FavoriteItemContent } from './FavoriteItemContent';
import { SwipeToRemove } from './SwipeToRemove';

interface FavoriteItemRowProps {
  item: FavoriteItem;
  openRowController: SingleOpenRowController;
  onOpen: (item: FavoriteItem) => void;
  onUnfavorite: (item: FavoriteItem) => void;
}

/**
 * In mobile browsers, a long press must open the card's menu. So prevent the browser from selecting
 * the text or opening its own menu.
 */
const CARD_CLASSES =
  'overflow-hidden rounded-2xl border border-primary/40 px-3.5 pb-4 pt-3 web:[-webkit-touch-callout:none] web:[@media(pointer:coarse)]:select-none';

const HIT_SLOP = 8;
/**
 * The max distance between the press and the release, in points. With a longer distance, the user
 * is swiping instead of pressing.
 */
const MAX_PRESS_MOVEMENT = 10;

/**
 * The card of a favourite in the list. To remove the favourite, the user swipes the card to the
 * left or opens its menu.
 */
export const FavoriteItemRow = memo(function FavoriteItemRow({
  item,
  openRowController,
  onOpen,
  onUnfavorite,
}: FavoriteItemRowProps) {
  const { t } = useTranslation();
  const { id } = item;
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const menuGestures = useMenuGestures(setMenuPosition);

  const openingHandlers = useOpenUnlessSwiped(() => onOpen(item));
  /** Handlers for the card and for its arrow button, whose touches the card does not receive. */
  const pressHandlers = { ...openingHandlers, onLongPress: menuGestures.onLongPress };
  const remove = () => {
    openRowController.close(id);
    onUnfavorite(item);
  };

  return (
    <View className="px-4">
      <SwipeToRemove id={id} openRowController={openRowController} onRemove={remove}>
        <Pressable
          // Do not combine the content into one element for screen readers, which must reach the
          // individual parts. Screen reader users open the favourite with the arrow button.
          accessible={false}
          tabIndex={-1}
          className={CARD_CLASSES}
          {...menuGestures}
          {...pressHandlers}
        >
          <FavoriteCardBackground kind={getContentKind(item)} />
          <FavoriteHeader item={item} pressHandlers={pressHandlers} onRemove={remove} />
          <View className="mt-2 items-start">
            <FavoriteItemContent item={item} onLongPress={menuGestures.onLongPress} />
          </View>
        </Pressable>
      </SwipeToRemove>
      {menuPosition ? (
        <ContextMenu
          label={getSenderName(item)}
          at={menuPosition}
          items={[{ text: t('取消收藏'), isDestructive: true, onPress: remove }]}
          onClose={() => setMenuPosition(undefined)}
        />
      ) : null}
    </View>
  );
});

type PressHandler = (event: GestureResponderEvent) => void;

/**
 * Returns handlers that open the favourite. In browsers, a swipe with the mouse ends with a click,
 * which must not open the favourite.
 */
function useOpenUnlessSwiped(open: () => void) {
  /** Undefined for presses with a keyboard or a screen reader, which have no position. */
  const startX = useRef<number>(undefined);
  const onPressIn: PressHandler = ({ nativeEvent }) => {
    startX.current = nativeEvent.pageX;
  };
  const onPress: PressHandler = ({ nativeEvent }) => {
    const movement = startX.current === undefined ? 0 : nativeEvent.pageX - startX.current;
    startX.current = undefined;
    const isSwipe = Math.abs(movement) > MAX_PRESS_MOVEMENT;
    if (!isSwipe) open();
  };
  return { onPressIn, onPress };
}

interface FavoriteHeaderProps {
  item: FavoriteItem;
  /** Handlers for the arrow button. A press opens the favourite, a long press opens its menu. */
  pressHandlers: Record<'onPressIn' | 'onPress' | 'onLongPress', PressHandler>;
  onRemove: () => void;
}

/** The sender and the time of a favourite, and the button that opens it. */
function FavoriteHeader({ item, pressHandlers, onRemove }: FavoriteHeaderProps) {
  const { t } = useTranslation();
  const startOfToday = useStartOfToday();
  const name = getSenderName(item);
  return (
    <View className="flex-row items-center gap-2.5">
      <SenderAvatar item={item} size={36} />
      <View className="min-w-0 flex-1">
        <Text numberOfLines={1} className="text-[15px] font-medium leading-[19px] text-text">
          {name}
        </Text>
        <Text className="text-[11px] leading-[15px] text-text/70">
          {formatListTimestamp(item.createdAt, t, startOfToday)}
        </Text>
      </View>
      <Button
        accessibilityLabel={`${t('详情')} ${name}`}
        // Lets users of screen readers remove the favourite with this button, which otherwise opens
        // the favourite.
        accessibilityActions={[{ name: 'unfavorite', label: t('取消收藏') }]}
        onAccessibilityAction={onRemove}
        hitSlop={HIT_SLOP}
        className="-mr-3.5 h-11 w-11"
        {...pressHandlers}
      >
        <Arrow size={16} />
      </Button>
    </View>
  );
}
