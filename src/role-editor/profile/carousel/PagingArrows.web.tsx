import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import type { PagingArrowsProps } from './pagingArrowsProps';

/** Whether the device has a mouse. Touch devices need no arrows, because users swipe. */
const SUPPORTS_HOVER = window.matchMedia('(hover: hover)').matches;

const DIRECTION_BY_KEY: Partial<Record<string, 1 | -1>> = { ArrowLeft: -1, ArrowRight: 1 };

/** Returns the direction of an arrow key. Ignores shortcuts of the browser, and text fields. */
function getPagingDirection(event: KeyboardEvent): 1 | -1 | undefined {
  if (event.altKey || event.ctrlKey || event.metaKey) return undefined;
  const { target } = event;
  const isTyping =
    target instanceof Element && target.closest('input, textarea, [contenteditable]');
  return isTyping ? undefined : DIRECTION_BY_KEY[event.key];
}

interface ArrowButtonProps extends PagingArrowsProps {
  label: string;
  direction: 1 | -1;
}

const ArrowButton = ({ label, direction, onStep }: ArrowButtonProps) => (
  <Button
    accessibilityLabel={label}
    className="h-11 w-11 rounded-full bg-black/30"
    onPress={() => onStep(direction)}
  >
    <Arrow size={20} color="#FFFFFF" rotation={direction === 1 ? 0 : 180} />
  </Button>
);

/**
 * Two arrow buttons for the mouse, and support for the arrow keys on the whole screen. Render them
 * beside the images, in the same parent: the buttons are visible while the mouse is over this
 * parent.
 */
export function PagingArrows({ onStep }: PagingArrowsProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const container = useRef<View>(null);

  const handleKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const direction = getPagingDirection(event);
    // If the arrows are inside an inert element, they are hidden or covered, so ignore the keys. In
    // browsers, the ref of a view is its DOM element.
    const isCovered = (container.current as unknown as HTMLElement | null)?.closest('[inert]');
    // Screens below the current screen stay mounted, and must ignore the keys.
    if (!direction || isCovered || !navigation.isFocused()) return;
    // After a click on an image, arrow keys also scroll the images natively. Prevent this.
    event.preventDefault();
    onStep(direction);
  });
  useEffect(() => {
    document.addEventListener('keydown', handleKeyDown);
    return () => document.removeEventListener('keydown', handleKeyDown);
  }, []);

  return (
    <View
      ref={container}
      pointerEvents="box-none"
      // The last class applies while the mouse is over the parent. Tailwind's class `group` would do
      // the same, but on phones it turns the parent into a single button for screen readers.
      className="absolute inset-x-2 top-1/2 flex-row justify-between opacity-0 has-[:focus-visible]:opacity-100 [:hover>&]:opacity-100"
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
