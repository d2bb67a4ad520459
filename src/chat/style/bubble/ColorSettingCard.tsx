import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, ThemedText } from '@/ui/kit';
import { ChatBackgroundView } from '../page/ChatBackgroundView';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import type { BubbleColorField } from './customColors';

interface ColorSettingCardProps {
  title: string;
  /** The fields for the background, the border and the text, in this order. */
  fields: readonly [BubbleColorField, BubbleColorField, BubbleColorField];
  colors: Required<CustomBubbleStyle>;
  onPress: (field: BubbleColorField) => void;
}

const COLOR_LABEL_KEYS = ['背景颜色', '边框颜色', '文字颜色'];

/** A card with the three colours of the user's bubbles, or with those of the role's bubbles. */
export function ColorSettingCard({ title, fields, colors, onPress }: ColorSettingCardProps) {
  const { t } = useTranslation();
  return (
    <ChatBackgroundView
      role="group"
      aria-label={title}
      className="mx-4 mb-3.5 gap-4 rounded-3xl px-4 pb-4 pt-5"
    >
      <ThemedText type="md" role="heading" className="px-1 font-semibold">
        {title}
      </ThemedText>
      <View className="flex-row">
        {fields.map((field, index) => {
          const label = t(COLOR_LABEL_KEYS[index] ?? '');
          return (
            <View key={field} className="flex-1 items-center gap-2">
              <Button
                accessibilityLabel={`${label}, ${colors[field].toUpperCase()}`}
                className="overflow-visible rounded-2xl border-[3px] border-surface"
                onPress={() => onPress(field)}
              >
                <View
                  className="h-11 w-11 rounded-[13px] border border-text/10"
                  style={{ backgroundColor: colors[field] }}
                />
              </Button>
              <ThemedText type="sm" aria-hidden className="text-center text-text/70">
                {label}
              </ThemedText>
            </View>
          );
        })}
      </View>
    </ChatBackgroundView>
  );
}
