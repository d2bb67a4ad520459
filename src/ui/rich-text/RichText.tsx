import { useMemo, type ReactNode } from 'react';
import { Linking, Text, type GestureResponderEvent } from 'react-native';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { isWebUrl, ThemedText, type ThemedTextType } from '../kit';
import { rgbToHex, useTheme } from '../theme';
import { parseRichText, type RichTextPart } from './parseRichText';

interface RichTextProps {
  content?: string;
  textColor?: string;
  linkColor?: string;
  themeTextType?: ThemedTextType;
  className?: string;
  /** Called for a long press on a link. The views around the text do not receive that press. */
  onLongPressLink?: (event: GestureResponderEvent) => void;
  /** An element after the last word, such as the space for a read receipt. */
  trailingInlineElement?: ReactNode;
}

const NEW_TAB_ATTRIBUTES = { target: 'blank', rel: 'noopener noreferrer' };

/**
 * Returns the props that open a link. Texts come from servers and other users, so only URLs of web
 * pages are accepted.
 */
function getLinkProps(url: string) {
  const showError = () => void toast.error(i18n.t('打开链接失败'));
  if (!isWebUrl(url)) return { onPress: showError };
  if (isWeb) return { href: url, hrefAttrs: NEW_TAB_ATTRIBUTES };
  return { onPress: () => void Linking.openURL(url).catch(showError) };
}

/** Text with links, coloured parts and bold parts. */
export function RichText({
  content = '',
  textColor,
  linkColor,
  themeTextType,
  className,
  onLongPressLink,
  trailingInlineElement,
}: RichTextProps) {
  const { colors } = useTheme();
  const parts = useMemo(() => parseRichText(content), [content]);

  const renderPart = (part: RichTextPart, index: number) => {
    switch (part.type) {
      case 'text':
        return part.text;
      case 'bold':
        return (
          <Text key={index} style={{ fontWeight: '600' }}>
            {part.text}
          </Text>
        );
      case 'colour':
        return (
          <Text key={index} style={{ color: part.colour }}>
            {part.text}
          </Text>
        );
      case 'link':
        return (
          <Text
            key={index}
            accessibilityRole="link"
            style={{ color: linkColor ?? rgbToHex(colors.info), textDecorationLine: 'underline' }}
            onLongPress={onLongPressLink}
            {...getLinkProps(part.url)}
          >
            {part.text}
          </Text>
        );
    }
  };

  return (
    <ThemedText type={themeTextType} color={textColor} className={className}>
      {parts.map(renderPart)}
      {trailingInlineElement}
    </ThemedText>
  );
}
