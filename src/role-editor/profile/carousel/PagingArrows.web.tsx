import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import type { PagingArrowsProps } from './pagingArrowsProps';

/** Touch devices need no arrows, because users swipe. */
const HAS_MOUSE = window.matchMedia('(hover: hover)').matches;

const STEPS = { ArrowLeft: -1, ArrowRight: 1 } as const;

/** Two arrow buttons for the mouse, and support for the arrow keys. */
export function PagingArrows({ onStep }: PagingArrowsProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const arrows = useRef<View>(null);

  const press = useEffectEvent((event: KeyboardEvent) => {
    // In browsers, the ref of a view is its DOM element.
    const isCovered = (arrows.current as unknown as HTMLElement | null)?.closest('[inert]');
    const by = STEPS[event.key as keyof typeof STEPS];
    // Screens below the current one stay mounted, and must ignore the keys.
    if (by && !isCovered && navigation.isFocused()) onStep(by);
  });
  useEffect(() => {
    document.addEventListener('keydown', press);
    return () => document.removeEventListener('keydown', press);
  }, []);

  // The buttons appear while the mouse is over the images, whose container is also the parent of
  // the buttons.
  const arrow = (label: string, by: 1 | -1) => (
    <Button
      accessibilityLabel={label}
      className="h-11 w-11 rounded-full bg-black/30 opacity-0 focus-visible:opacity-100 [:hover>*>&]:opacity-100"
      onPress={() => onStep(by)}
    >
      <Arrow size={20} color="#FFFFFF" rotation={by === 1 ? 0 : 180} />
    </Button>
  );
  return (
    <View
      ref={arrows}
      pointerEvents="box-none"
      className="absolute inset-x-2 top-1/2 flex-row justify-between"
    >
      {HAS_MOUSE ? (
        <>
          {arrow(t('上一张'), -1)}
          {arrow(t('下一张'), 1)}
        </>
      ) : null}
    </View>
  );
}
