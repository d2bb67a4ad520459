import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Button } from '@/ui/kit';
import type { PagingArrowsProps } from './pagingArrowsProps';

/** Where fingers swipe, the arrows would only be in their way. */
const HAS_MOUSE = window.matchMedia('(hover: hover)').matches;

const STEPS = { ArrowLeft: -1, ArrowRight: 1 } as const;

/** A mouse cannot drag pages: it has two quiet arrows, and the keyboard its arrow keys. */
export function PagingArrows({ onStep }: PagingArrowsProps) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const arrows = useRef<View>(null);

  const press = useEffectEvent((event: KeyboardEvent) => {
    const isCovered = (arrows.current as unknown as HTMLElement | null)?.closest('[inert]');
    const by = STEPS[event.key as keyof typeof STEPS];
    // The pages below stay where they are while others are opened above them.
    if (by && !isCovered && navigation.isFocused()) onStep(by);
  });
  useEffect(() => {
    document.addEventListener('keydown', press);
    return () => document.removeEventListener('keydown', press);
  }, []);

  // They show while the mouse is over the pictures, in whose frame they stand.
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
