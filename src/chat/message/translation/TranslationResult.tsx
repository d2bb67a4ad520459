import { Pressable, View } from 'react-native';
import { Path } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Icon } from '@/ui/icons/Icon';
import { ThemedActivityIndicator, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { useBubbleColors } from '../style/useBubbleColors';
import type { MessageTranslation } from './useTranslate';

interface TranslationResultProps extends MessageTranslation {
  onRetry: () => void;
}

/** "Translation failed, please try again". Intentionally shown in Chinese to all users. */
const FAILED = '翻译失败，请重试';

function RetryRow({ onRetry }: { onRetry: () => void }) {
  const { colors } = useTheme();
  return (
    <Pressable
      accessibilityRole="button"
      className="flex-row items-center gap-1 active:opacity-70"
      hitSlop={10}
      onPress={onRetry}
    >
      <ThemedText type="md" className="text-text/70">
        {FAILED}
      </ThemedText>
      <Icon width={14} view={[14, 14]}>
        <Path
          d="M11.9 7.4A5 5 0 1 1 10.4 3.5L12 5M12 2v3H9"
          stroke={rgbToHex(colors.textMuted)}
          strokeWidth={1.3}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Icon>
    </Pressable>
  );
}

function TranslationBox({ loading, error, translatedText, onRetry }: TranslationResultProps) {
  const { t } = useTranslation();
  const { otherBackgroundColor, otherBorderColor, otherTextColor } = useBubbleColors();
  const renderContent = () => {
    if (loading) return <ThemedActivityIndicator size="small" variant="muted" />;
    if (error) return <RetryRow onRetry={onRetry} />;
    return (
      <View className="shrink gap-1">
        <ThemedText color={otherTextColor}>{translatedText}</ThemedText>
        <ThemedText type="xs" className="text-text/70">
          {t('ombrin提供翻译')}
        </ThemedText>
      </View>
    );
  };
  return (
    <View
      aria-live="polite"
      className="max-w-[272px] flex-row items-end self-start rounded-2xl border px-4 py-2"
      style={{ backgroundColor: otherBackgroundColor, borderColor: otherBorderColor }}
    >
      {renderContent()}
    </View>
  );
}

/**
 * The translation below a bubble, or a loading indicator or an error. Renders nothing if no
 * translation was requested.
 */
export const TranslationResult = (props: TranslationResultProps) =>
  props.loading || props.error || props.isTranslated ? <TranslationBox {...props} /> : null;
