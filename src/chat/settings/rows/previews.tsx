import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { resolveImageUri } from '@/core/media';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { useTheme } from '@/ui/theme';
import { getTextScale } from '@/ui/theme/textScale';
import { useReadReceiptTags } from '../../message/receipt/readReceipts';
import { SampleBubble } from '../../style/bubble/SampleBubble';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import type { ChatStyleConfig } from '../../message/style/chatStyle';

export const BackgroundPreview = ({ background }: { background: string }) => (
  <View className="h-7 w-7 overflow-hidden rounded-full bg-[#FFD8E6]">
    {background ? (
      <Image
        source={resolveImageUri(background)}
        contentFit="cover"
        accessibilityLabel=""
        style={{ width: 28, height: 28 }}
      />
    ) : null}
  </View>
);

type BubbleStyle = Pick<ChatStyleConfig, 'bubbleTheme' | 'customBubbleStyle'>;

export function BubbleStylePreview({ bubbleTheme, customBubbleStyle }: BubbleStyle) {
  const { t } = useTranslation();
  const colors = resolveBubbleStyleColors(useTheme().colors, customBubbleStyle);
  return (
    <View className="-my-[7px]" style={styles.small}>
      <SampleBubble
        sender="user"
        theme={bubbleTheme}
        colors={colors}
        text={t('气泡随心换')}
        numberOfLines={1}
      />
    </View>
  );
}

export function ReadReceiptPreview({ styleKey }: { styleKey: ReadReceiptStyleKey }) {
  const { outerTag, embeddedTag } = useReadReceiptTags({
    themeKey: styleKey,
    createdAt: 0,
    sender: 'role',
    unread: false,
  });
  return (
    <View className="justify-center overflow-hidden" style={{ maxHeight: 20 * getTextScale() }}>
      {outerTag ?? embeddedTag}
    </View>
  );
}

const styles = StyleSheet.create({
  small: { transform: [{ scale: 0.75 }], transformOrigin: 'right' },
});
