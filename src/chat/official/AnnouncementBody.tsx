import { useTranslation } from 'react-i18next';
import { Linking, Text } from 'react-native';
import { toast } from '@/platform/toast';
import { splitAnnouncementContentParts } from '@/roles/official';

/** Two letters as a reader counts them: with their accents, and an emoji whole. */
const LEAD = /^(?:(?:\p{RI}{2}|.)(?:[\p{M}\p{EMod}\u200D]|(?<=\u200D).)*){0,2}/su;

function splitLead(text: string): [lead: string, rest: string] {
  const lead = LEAD.exec(text)?.[0] ?? '';
  return [lead, text.slice(lead.length)];
}

/** An announcement's text, which begins with two large letters and has links that can be pressed. */
export function AnnouncementBody({ content }: { content: string }) {
  const { t } = useTranslation();
  const open = (url: string) => Linking.openURL(url).catch(() => toast.error(t('打开链接失败')));

  return (
    <Text className="text-[16px] leading-[26px] text-text">
      {splitAnnouncementContentParts(content).map((part, at) => {
        if (part.type === 'link') {
          return (
            <Text
              key={at}
              accessibilityRole="link"
              className="text-info underline"
              onPress={() => void open(part.url)}
            >
              {part.value}
            </Text>
          );
        }
        if (at > 0) return part.value;
        const [lead, rest] = splitLead(part.value);
        return [
          <Text key="lead" className="text-[24px] font-semibold">
            {lead}
          </Text>,
          rest,
        ];
      })}
    </Text>
  );
}
