import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { cn } from '@/core/app';
import { TimedPirraInfoSvg } from '@/ui/icons';
import {
  BRIGHT_PINK_TEXT_CLASS,
  Button,
  measureViewOnScreen,
  OverlayModal,
  ThemedText,
} from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

const TOOLTIP_DURATION_MS = 3000;
const TOOLTIP_GAP = 4;
/** The padding above the text of the label, which enlarges its touch target. */
const LABEL_TOP_PADDING = 16;

interface TooltipPosition {
  /**
   * The left edge of the label and of the tooltip. The tooltip only fits on the screen because the
   * label is on the left side.
   */
  left: number;
  top: number;
}

interface ExpiringBalanceTooltipProps {
  text: string;
  /** The position of the label on the screen. The tooltip is shown above the label. */
  position: TooltipPosition;
  onClose: () => void;
}

/** Shows the expiry date of a part of the balance, and calls `onClose` after a few seconds. */
function ExpiringBalanceTooltip({ text, position, onClose }: ExpiringBalanceTooltipProps) {
  const { height } = useWindowDimensions();
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(close, TOOLTIP_DURATION_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View
      pointerEvents="none"
      className="absolute max-w-[80%] rounded-lg bg-[#424242] px-3 py-2"
      style={{
        width: scaleFontSizeInBrowsers(150),
        left: position.left,
        bottom: height - position.top + TOOLTIP_GAP,
      }}
    >
      <ThemedText type="sm" color="#FFFFFF" style={{ lineHeight: scaleFontSizeInBrowsers(17) }}>
        {text}
      </ThemedText>
    </View>
  );
}

/**
 * A label which says that a part of the balance will expire. A press on the label shows the date.
 */
export function ExpiringBalanceLabel({ expiryDate }: { expiryDate: string }) {
  const { t } = useTranslation();
  const label = useRef<View>(null);
  /** The position of the tooltip with the expiry date. Undefined while the tooltip is closed. */
  const [tooltipPosition, setTooltipPosition] = useState<TooltipPosition>();
  const close = () => setTooltipPosition(undefined);

  const showTooltip = () => {
    if (!label.current) return;
    measureViewOnScreen(label.current, ({ x, y }) =>
      // Place the tooltip above the text, not above the padding.
      setTooltipPosition({ left: x, top: y + LABEL_TOP_PADDING }),
    );
  };

  const tooltipText = t('限时 Pirra 将于 {{time}} 过期，活动期间内优先消耗限时Pirra。', {
    time: expiryDate,
  });
  return (
    <View ref={label} collapsable={false} className="shrink">
      <Button
        className="min-h-11 flex-row justify-start gap-1 self-start"
        style={{ paddingTop: LABEL_TOP_PADDING }}
        onPress={showTooltip}
      >
        <TimedPirraInfoSvg />
        <Text
          className={cn('shrink text-[11px] font-medium leading-[14px]', BRIGHT_PINK_TEXT_CLASS)}
        >
          {t('含限时Pirra')}
        </Text>
      </Button>
      <OverlayModal
        visible={!!tooltipPosition}
        animationType="none"
        aria-label={tooltipText}
        onRequestClose={close}
      >
        <Pressable accessibilityLabel={t('关闭')} className="absolute inset-0" onPress={close} />
        {tooltipPosition ? (
          <ExpiringBalanceTooltip text={tooltipText} position={tooltipPosition} onClose={close} />
        ) : null}
      </OverlayModal>
    </View>
  );
}
