import { View } from 'react-native';
import type { QuotedMessage } from '@/model';
import { useThemeContext } from '@/ui/theme';
import { BubbleFrame } from '../bubble/BubbleFrame';
import { RichText } from '../bubble/RichText';
import { getRecalledTextBubbleStyle } from './recalledStyle';
import { SelfRow } from './SelfRow';

interface SelfTextMessageProps {
  content: string;
  quotedMessage?: QuotedMessage;
  recalled?: boolean;
}

function RecalledBubble({ content }: { content: string }) {
  const { colorScheme } = useThemeContext();
  const { textColor, ...box } = getRecalledTextBubbleStyle(colorScheme);
  return (
    <View className="shrink rounded-2xl rounded-tr-none border px-4 py-2" style={box}>
      <RichText content={content} textColor={textColor} />
    </View>
  );
}

/** Words of the user, as sent or as taken back. */
export const SelfTextMessage = ({ content, quotedMessage, recalled }: SelfTextMessageProps) => (
  <SelfRow quotedMessage={quotedMessage} recalled={recalled}>
    {recalled ? (
      <RecalledBubble content={content} />
    ) : (
      <BubbleFrame sender="user" className="shrink">
        <RichText content={content} textColor="#ffffff" />
      </BubbleFrame>
    )}
  </SelfRow>
);
