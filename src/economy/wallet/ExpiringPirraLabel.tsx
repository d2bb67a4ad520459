import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import { TimedPirraInfoSvg } from '@/ui/icons';
import { Button, measureOnScreen, OverlayModal, PRICE_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { toTextSize } from '@/ui/theme/toTextSize';

const TIP_DURATION_MS = 3000;
const TIP_GAP = 4;
/** The padding above the text of the label, which enlarges its touch target. */
const LABEL_TOP_PADDING = 16;

interface TipPosition {
  left: number;
  top: number;
}

interface ExpiryTipProps {
  text: string;
  /** The position of the label on the screen. The tip is shown above the label. */
  position: TipPosition;
  onClose: () => void;
}

/** Shows the date for a few seconds, and then closes itself. */
function ExpiryTip({ text, position, onClose }: ExpiryTipProps) {
  const { height } = useWindowDimensions();
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(close, TIP_DURATION_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View
      pointerEvents="none"
      className="absolute max-w-[80%] rounded-lg bg-[#424242] px-3 py-2"
      style={{
        width: toTextSize(150),
        left: position.left,
        bottom: height - position.top + TIP_GAP,
      }}
    >
      <ThemedText type="sm" color="#FFFFFF" style={{ lineHeight: toTextSize(17) }}>
        {text}
      </ThemedText>
    </View>
  );
}

/**
 * A label which says that a part of the balance will expire. A press on the label shows the date.
 */
export function ExpiringPirraLabel({ expireLabel }: { expireLabel: string }) {
  const { t } = useTranslation();
  const label = useRef<View>(null);
  /** Undefined while the tip is closed. */
  const [tipPosition, setTipPosition] = useState<TipPosition>();
  const close = () => setTipPosition(undefined);

  const showTip = () => {
    if (!label.current) return;
    measureOnScreen(label.current, ({ x, y }) =>
      // Place the tip above the text, not above the padding.
      setTipPosition({ left: x, top: y + LABEL_TOP_PADDING }),
    );
  };

  const tip = t('限时 Pirra 将于 {{time}} 过期，活动期间内优先消耗限时Pirra。', {
    time: expireLabel,
  });
  return (
    <View ref={label} collapsable={false} className="shrink">
      <Button
        className="min-h-11 flex-row justify-start gap-1 self-start"
        style={{ paddingTop: LABEL_TOP_PADDING }}
        onPress={showTip}
      >
        <TimedPirraInfoSvg />
        <Text className={cn('shrink text-[11px] font-medium leading-[14px]', PRICE_TEXT_CLASS)}>
          {t('含限时Pirra')}
        </Text>
      </Button>
      <OverlayModal
        visible={!!tipPosition}
        animationType="none"
        aria-label={tip}
        onRequestClose={close}
      >
        <Pressable accessibilityLabel={t('关闭')} className="absolute inset-0" onPress={close} />
        {tipPosition ? <ExpiryTip text={tip} position={tipPosition} onClose={close} /> : null}
      </OverlayModal>
    </View>
  );
}
