import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit';

export type QuoteAppearance = 'glass' | 'legacy';

interface ComposerQuoteFrameProps {
  appearance: QuoteAppearance;
  onClearQuote?: () => void;
  children: ReactNode;
}

/**
 * The style of a dark layer behind a quote, which makes the quote stand out from the background.
 */
const DARKER_LAYER_CLASSES = 'bg-black/10 dark:border dark:border-white/10';

/** The frame of a quote that is shown below the user's bubble. */
export const MessageQuoteFrame = ({ children }: { children: ReactNode }) => (
  <View className="mr-[38px] mt-1 max-w-[85%] self-end overflow-hidden rounded-[10px] bg-surface/90">
    <View className={cn('rounded-[10px] px-3 py-[7px]', DARKER_LAYER_CLASSES)}>{children}</View>
  </View>
);

function ClearQuoteButton({
  appearance,
  onPress,
}: {
  appearance: QuoteAppearance;
  onPress?: () => void;
}) {
  const { t } = useTranslation();
  const size = appearance === 'glass' ? 14 : 12;
  return (
    <Button
      accessibilityLabel={t('关闭')}
      className="-my-3 -mr-2 h-11 w-11"
      disabled={!onPress}
      onPress={onPress}
    >
      <View
        className={cn(
          'h-5 w-5 items-center justify-center rounded-full',
          appearance === 'glass' ? 'bg-text/20' : 'bg-black/20 dark:bg-white/20',
        )}
      >
        <Icon width={size} view={[12, 12]}>
          <Path
            d="M3.2 3.2l5.6 5.6M8.8 3.2L3.2 8.8"
            stroke="#ffffff"
            strokeWidth={1.5}
            strokeLinecap="round"
          />
        </Icon>
      </View>
    </Button>
  );
}

/**
 * The frame of a quote that is shown above the composer's text field. With the `glass` appearance,
 * the frame has a coloured line at the side.
 */
export const ComposerQuoteFrame = ({
  appearance,
  onClearQuote,
  children,
}: ComposerQuoteFrameProps) => {
  const isGlass = appearance === 'glass';
  return (
    <View
      className={cn(
        'overflow-hidden',
        isGlass
          ? 'rounded-xl border-l-[3px] border-primary bg-surface/[0.55]'
          : 'mb-2 ml-10 mr-[72px] rounded-xl bg-surface/90',
      )}
    >
      <View
        className={cn(
          'flex-row items-center gap-2 rounded-xl py-2 pl-3 pr-2',
          !isGlass && DARKER_LAYER_CLASSES,
        )}
      >
        <View className="flex-1">{children}</View>
        <ClearQuoteButton appearance={appearance} onPress={onClearQuote} />
      </View>
    </View>
  );
};
