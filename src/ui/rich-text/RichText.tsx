import { useMemo, type ReactNode } from 'react';
import { Linking, Text, type GestureResponderEvent } from 'react-native';
import { i18n } from '@/core/i18n';
import { isWeb } from '@/platform/device';
import { toast } from '@/platform/toast';
import { isWebAddress, ThemedText, type ThemedTextType } from '../kit';
import { rgbToHex, useTheme } from '../theme';
import { parseRichText, type RichTextRun } from './parseRichText';

interface RichTextProps {
  content?: string;
  textColor?: string;
  linkColor?: string;
  themeTextType?: ThemedTextType;
  className?: string;
  /** A link takes the finger from what is around it. */
  onLongPressLink?: (event: GestureResponderEvent) => void;
  /** Follows the last word on its line. */
  trailingInlineElement?: ReactNode;
}

const NEW_TAB = { target: 'blank', rel: 'noopener noreferrer' };

/** Only web pages open: a text from elsewhere must not start anything else. */
function getLinkProps(url: string) {
  const fail = () => void toast.error(i18n.t('打开链接失败'));
  if (!isWebAddress(url)) return { onPress: fail };
  if (isWeb) return { href: url, hrefAttrs: NEW_TAB };
  return { onPress: () => void Linking.openURL(url).catch(fail) };
}

/** Text with links, coloured words and bold words. */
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
  const runs = useMemo(() => parseRichText(content), [content]);

  const draw = (run: RichTextRun, index: number) => {
    switch (run.type) {
      case 'text':
        return run.text;
      case 'bold':
        return (
          <Text key={index} style={{ fontWeight: '600' }}>
            {run.text}
          </Text>
        );
      case 'colour':
        return (
          <Text key={index} style={{ color: run.colour }}>
            {run.text}
          </Text>
        );
      case 'link':
        return (
          <Text
            key={index}
            accessibilityRole="link"
            style={{ color: linkColor ?? rgbToHex(colors.info), textDecorationLine: 'underline' }}
            onLongPress={onLongPressLink}
            {...getLinkProps(run.url)}
          >
            {run.text}
          </Text>
        );
    }
  };

  return (
    <ThemedText type={themeTextType} color={textColor} className={className}>
      {runs.map(draw)}
      {trailingInlineElement}
    </ThemedText>
  );
}
