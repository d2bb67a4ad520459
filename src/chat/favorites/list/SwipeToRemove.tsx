import { useEffect, useRef, type ReactNode } from 'react';
import { Pressable } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import type { SingleSwipedRowEnforcer } from './createSingleSwipedRowEnforcer';

interface SwipeToRemoveProps {
  id: string;
  /** Closes the open row when the user opens another row. All rows of a list share this object. */
  swipeManager: SingleSwipedRowEnforcer;
  onRemove: () => void;
  children: ReactNode;
}

const SWIPE_ANIMATION = { duration: 500 };

/** A row with a button that appears when the user swipes the row to the left. */
export function SwipeToRemove({ id, swipeManager, onRemove, children }: SwipeToRemoveProps) {
  const swipeable = useRef<SwipeableMethods>(null);
  useEffect(() => {
    swipeManager.register(id, swipeable.current);
    return () => swipeManager.register(id, null);
  }, [id, swipeManager]);

  return (
    <ReanimatedSwipeable
      ref={swipeable}
      animationOptions={SWIPE_ANIMATION}
      overshootRight={false}
      containerStyle={{ borderRadius: 16 }}
      renderRightActions={() => <RemoveButton onPress={onRemove} />}
      onSwipeableWillOpen={() => swipeManager.markOpen(id)}
      onSwipeableWillClose={() => swipeManager.markClosed(id)}
    >
      {children}
    </ReanimatedSwipeable>
  );
}

/** This button is hidden from screen readers, because the menu of the card has the same action. */
function RemoveButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className="-ml-4 w-28 items-center justify-center rounded-r-2xl bg-danger pl-4"
      onPress={onPress}
    >
      <ThemedText type="md" color="#ffffff" className="px-1 text-center font-bold">
        {t('取消收藏')}
      </ThemedText>
    </Pressable>
  );
}
