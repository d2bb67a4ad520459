import { useTranslation } from 'react-i18next';
import { Linking, Text } from 'react-native';
import { toast } from '@/platform/toast';
import { splitAnnouncementContentParts } from '@/roles/official';

/**
 * Matches the first two visible characters. A visible character can consist of several code points,
 * such as a letter with an accent, a flag or an emoji.
 */
const ENLARGED_FIRST_CHARACTERS_PATTERN =
  /^(?:(?:\p{RI}{2}|.)(?:[\p{M}\p{EMod}]|\u200D+.?)*){0,2}/su;

function splitOffEnlargedFirstCharacters(text: string): [lead: string, rest: string] {
  const firstCharacters = ENLARGED_FIRST_CHARACTERS_PATTERN.exec(text)?.[0] ?? '';
  return [firstCharacters, text.slice(firstCharacters.length)];
}

/**
 * The text of an announcement. The first two characters are larger than the others, and links can
 * be pressed.
 */
export function AnnouncementBody({ content }: { content: string }) {
  const { t } = useTranslation();
  const openUrl = (url: string) => Linking.openURL(url).catch(() => toast.error(t('打开链接失败')));

  return (
    <Text className="text-[16px] leading-[26px] text-text">
      {splitAnnouncementContentParts(content).map((part, index) => {
        if (part.type === 'link') {
          return (
            <Text
              key={index}
              accessibilityRole="link"
              className="text-info underline"
              onPress={() => void openUrl(part.url)}
            >
              {part.value}
            </Text>
          );
        }
        if (index > 0) return part.value;
        const [firstCharacters, rest] = splitOffEnlargedFirstCharacters(part.value);
        return [
          <Text key="lead" className="text-[24px] font-semibold">
            {firstCharacters}
          </Text>,
          rest,
        ];
      })}
    </Text>
  );
}
