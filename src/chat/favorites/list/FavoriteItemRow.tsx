import { memo, useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useStartOfToday } from '@/core/i18n/useStartOfToday';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { FavoriteItem } from '@/model';
import { getContentKind, getSenderName } from '@/store/favorites';
import { Arrow } from '@/ui/icons';
import {
  Button,
  formatListTimestamp,
  getMenuGestureProps,
  PressMenu,
  ThemedText,
  type PressPoint,
} from '@/ui/kit';
import { FavoriteCardBackground } from '../backgrounds/FavoriteCardBackground';
import { SenderAvatar } from '../cards/SenderAvatar';
import type { SwipeableManager } from './createSwipeableManager';
import { FavoriteItemContent } from './FavoriteItemContent';

interface FavoriteItemRowProps {
  item: FavoriteItem;
  rows: SwipeableManager;
  onOpen: (item: FavoriteItem) => void;
  onUnfavorite: (item: FavoriteItem) => void;
}

const SWIPE_ANIMATION = { duration: 500 };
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
  rows,
  onOpen,
  onUnfavorite,
}: FavoriteItemRowProps) {
  const { t } = useTranslation();
  const { id } = item;
  const swipeable = useRef<SwipeableMethods>(null);
  const pressX = useRef(0);
  const [menuPosition, setMenuPosition] = useState<PressPoint>();
  const gestures = getMenuGestureProps(setMenuPosition);
  const name = getSenderName(item);

  useEffect(() => {
    rows.register(id, swipeable.current);
    return () => rows.register(id, null);
  }, [id, rows]);

  const open = () => onOpen(item);
  const removeAction = {
    text: t('取消收藏'),
    isDestructive: true,
    onPress: () => {
      swipeable.current?.close();
      onUnfavorite(item);
    },
  };

  return (
    <View className="px-4">
      <ReanimatedSwipeable
        ref={swipeable}
        animationOptions={SWIPE_ANIMATION}
        overshootRight={false}
        containerStyle={{ borderRadius: 16 }}
        renderRightActions={() => (
          // Hide this button from screen readers, because the card's menu has the same action.
          <Pressable
            accessible={false}
            tabIndex={-1}
            className="-ml-4 w-28 items-center justify-center rounded-r-2xl bg-danger pl-4"
            onPress={removeAction.onPress}
          >
            <ThemedText type="md" color="#ffffff" className="px-1 text-center font-bold">
              {removeAction.text}
            </ThemedText>
          </Pressable>
        )}
        onSwipeableWillOpen={() => rows.markOpen(id)}
        onSwipeableWillClose={() => rows.markClosed(id)}
      >
        <Pressable
          // Do not combine the content into one element for screen readers, which must reach the
          // individual parts. Screen reader users open the favourite with the arrow button.
          accessible={false}
          tabIndex={-1}
          className="overflow-hidden rounded-2xl border border-primary/40 px-3.5 pb-4 pt-3 web:[-webkit-touch-callout:none] web:[@media(pointer:coarse)]:select-none"
          onPressIn={({ nativeEvent }) => {
            pressX.current = nativeEvent.pageX;
          }}
          onPress={({ nativeEvent }) => {
            // In browsers, a swipe with the mouse ends with a click. This click must not open the
            // favourite.
            if (Math.abs(nativeEvent.pageX - pressX.current) < MAX_PRESS_MOVEMENT) open();
          }}
          {...gestures}
        >
          <FavoriteCardBackground kind={getContentKind(item)} />
          <View className="flex-row items-center gap-2.5">
            <SenderAvatar item={item} size={36} />
            <View className="min-w-0 flex-1">
              <Text numberOfLines={1} className="text-[15px] font-medium leading-[19px] text-text">
                {name}
              </Text>
              <Text className="text-[11px] leading-[15px] text-text/70">
                {formatListTimestamp(item.createdAt, t, useStartOfToday())}
              </Text>
            </View>
            <Button
              accessibilityLabel={`${t('详情')} ${name}`}
              accessibilityActions={[{ name: 'unfavorite', label: removeAction.text }]}
              onAccessibilityAction={removeAction.onPress}
              hitSlop={HIT_SLOP}
              className="-mr-3.5 h-11 w-11"
              onPress={open}
              onLongPress={gestures.onLongPress}
            >
              <Arrow size={16} />
            </Button>
          </View>
          <View className="mt-2 items-start">
            <FavoriteItemContent item={item} onLongPress={gestures.onLongPress} />
          </View>
        </Pressable>
      </ReanimatedSwipeable>
      {menuPosition ? (
        <PressMenu
          label={name}
          at={menuPosition}
          items={[removeAction]}
          onClose={() => setMenuPosition(undefined)}
        />
      ) : null}
    </View>
  );
});
