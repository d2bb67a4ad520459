import { View } from 'react-native';
import { cn } from '@/core/app';
import { AdaptiveGlass, ThemedText } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

export type ComposerBannerVariant = 'audit' | 'glass' | 'legacy';

interface ChatBlockedComposerBannerProps {
  text: string;
  variant?: ComposerBannerVariant;
  bottomInset?: number;
}

const BANNER_VARIANTS = {
  audit: { box: 'rounded-t-2xl bg-surface px-3 pt-3', leastBottom: 24 },
  legacy: {
    box: 'border-b border-black/[0.07] bg-surface/80 px-6 pt-1.5 dark:border-white/[0.07]',
    leastBottom: 6,
  },
};

/**
 * A banner that explains why the user cannot write to a role. Replaces the composer or is shown
 * above it.
 */
export function ChatBlockedComposerBanner({
  text,
  variant = 'legacy',
  bottomInset = 24,
}: ChatBlockedComposerBannerProps) {
  const { colors } = useTheme();
  const textElement = (
    <ThemedText
      type="sm"
      className={cn('text-center', variant === 'audit' ? 'text-primary' : 'text-primary/80')}
      style={{ lineHeight: scaleFontSizeInBrowsers(16) }}
    >
      {text}
    </ThemedText>
  );
  if (variant === 'glass') {
    return (
      <View pointerEvents="none" className="items-center px-4 pb-1">
        <AdaptiveGlass
          fallbackColor={rgbToRgba(colors.surface, 0.8)}
          style={{ borderRadius: 20, paddingVertical: 4, paddingHorizontal: 24 }}
        >
          {textElement}
        </AdaptiveGlass>
      </View>
    );
  }
  const { box: className, leastBottom: minBottomPadding } = BANNER_VARIANTS[variant];
  return (
    <View
      className={cn('w-full', className)}
      style={{ paddingBottom: Math.max(bottomInset, minBottomPadding) }}
    >
      {textElement}
    </View>
  );
}
