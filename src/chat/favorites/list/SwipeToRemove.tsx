import { useEffect, useRef, type ReactNode } from 'react';
import { Pressable } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ThemedText } from '@/ui/kit';
import type { SingleOpenRowController } from './createSingleOpenRowController';

interface SwipeToRemoveProps {
  id: string;
  openRowController: SingleOpenRowController;
  onRemove: () => void;
  children: ReactNode;
}

const SWIPE_ANIMATION = { duration: 500 };

/** A row with a button that appears when the user swipes the row to the left. */
export function SwipeToRemove({ id, openRowController, onRemove, children }: SwipeToRemoveProps) {
  const swipeable = useRef<SwipeableMethods>(null);
  useEffect(() => {
    openRowController.addRow(id, () => swipeable.current?.close());
    return () => openRowController.removeRow(id);
  }, [id, openRowController]);

  return (
    <ReanimatedSwipeable
      ref={swipeable}
      animationOptions={SWIPE_ANIMATION}
      overshootRight={false}
      containerStyle={{ borderRadius: 16 }}
      renderRightActions={() => <RemoveButton onPress={onRemove} />}
      onSwipeableWillOpen={() => openRowController.markOpen(id)}
      onSwipeableWillClose={() => openRowController.markClosed(id)}
    >
      {children}
    </ReanimatedSwipeable>
  );
}

/** Hidden from screen readers, because the card's arrow button offers them the same action. */
function RemoveButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessible={false}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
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
