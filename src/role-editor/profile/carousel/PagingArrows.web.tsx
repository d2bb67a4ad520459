import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import type { PagingArrowsProps } from './pagingArrowsProps';

/** Whether the device has a mouse. Touch devices need no arrows, because users swipe. */
const SUPPORTS_HOVER = window.matchMedia('(hover: hover)').matches;

const DIRECTION_BY_KEY = { ArrowLeft: -1, ArrowRight: 1 } as const;

interface ArrowButtonProps extends PagingArrowsProps {
  label: string;
  direction: 1 | -1;
}

const ArrowButton = ({ label, direction, onStep }: ArrowButtonProps) => (
  <Button
    accessibilityLabel={label}
    // The class with `:hover` makes the button visible while the mouse is over the images, which
    // have the same parent as `PagingArrows`.
    className="h-11 w-11 rounded-full bg-black/30 opacity-0 focus-visible:opacity-100 [:hover>*>&]:opacity-100"
    onPress={() => onStep(direction)}
  >
    <Arrow size={20} color="#FFFFFF" rotation={direction === 1 ? 0 : 180} />
  </Button>
);

/**
 * Two arrow buttons for the mouse, and support for the arrow keys. The keys work on the whole
 * screen, so do not use this component on screens with text fields.
 */
export function PagingArrows({ onStep }: PagingArrowsProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const container = useRef<View>(null);

  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // If the arrows are inside an inert element, they are hidden or covered, so ignore the keys. In
    // browsers, the ref of a view is its DOM element.
    const isCovered = (container.current as unknown as HTMLElement | null)?.closest('[inert]');
    const direction = DIRECTION_BY_KEY[event.key as keyof typeof DIRECTION_BY_KEY];
    // Screens below the current screen stay mounted, and must ignore the keys.
    if (direction && !isCovered && navigation.isFocused()) onStep(direction);
  });
  useEffect(() => {
    document.addEventListener('keydown', handleKeyDown);
    return () => document.removeEventListener('keydown', handleKeyDown);
  }, []);

  return (
    <View
      ref={container}
      pointerEvents="box-none"
      className="absolute inset-x-2 top-1/2 flex-row justify-between"
    >
      {SUPPORTS_HOVER ? (
        <>
          <ArrowButton label={t('上一张')} direction={-1} onStep={onStep} />
          <ArrowButton label={t('下一张')} direction={1} onStep={onStep} />
        </>
      ) : null}
    </View>
  );
}
