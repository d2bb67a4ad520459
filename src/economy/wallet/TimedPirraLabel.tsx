import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import { TimedPirraInfoSvg } from '@/ui/icons';
import { Button, measureOnScreen, OverlayModal, PRICE_PINK, ThemedText } from '@/ui/kit';
import { textSize } from '@/ui/theme/textSize';

const TIP_MS = 3000;
const GAP = 4;

interface Place {
  left: number;
  top: number;
}

/** Shows that a part of the balance expires, and after a press also when. */
export function TimedPirraLabel({ expireLabel }: { expireLabel: string }) {
  const { t } = useTranslation();
  const { height } = useWindowDimensions();
  const label = useRef<View>(null);
  const [place, setPlace] = useState<Place>();
  const close = () => setPlace(undefined);

  useEffect(() => {
    if (!place) return undefined;
    const timer = setTimeout(() => setPlace(undefined), TIP_MS);
    return () => clearTimeout(timer);
  }, [place]);

  const tip = t('限时 Pirra 将于 {{time}} 过期，活动期间内优先消耗限时Pirra。', {
    time: expireLabel,
  });
  return (
    <View ref={label} collapsable={false} className="shrink">
      <Button
        className="min-h-11 flex-row justify-start gap-1 self-start pt-4"
        onPress={() =>
          label.current &&
          measureOnScreen(label.current, ({ x, y }) => setPlace({ left: x, top: y + 16 }))
        }
      >
        <TimedPirraInfoSvg />
        <Text className={cn('shrink text-[11px] font-medium leading-[14px]', PRICE_PINK)}>
          {t('含限时Pirra')}
        </Text>
      </Button>
      <OverlayModal visible={!!place} animationType="none" aria-label={tip} onRequestClose={close}>
        <Pressable accessibilityLabel={t('关闭')} className="absolute inset-0" onPress={close} />
        {place ? (
          <View
            pointerEvents="none"
            className="absolute max-w-[80%] rounded-lg bg-[#424242] px-3 py-2"
            style={{ width: textSize(150), left: place.left, bottom: height - place.top + GAP }}
          >
            <ThemedText type="sm" color="#FFFFFF" style={{ lineHeight: textSize(17) }}>
              {tip}
            </ThemedText>
          </View>
        ) : null}
      </OverlayModal>
    </View>
  );
}
