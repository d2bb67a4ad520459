import { View } from 'react-native';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ThemedText } from '@/ui/kit';
import { BubbleFrame, type MessageSender } from '../../message/bubble/BubbleFrame';
import { EmbeddedReadReceiptTag, ReadReceiptTag } from '../../message/receipt/readReceipts';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';

interface SampleMessageProps {
  sender: MessageSender;
  themeKey: ReadReceiptStyleKey;
  text: string;
  textColor: string;
  colors?: CustomBubbleStyle;
}

/** An arbitrary time. Must not be 0, because read receipts treat 0 as a missing time. */
const SAMPLE_CREATED_AT = 1000;

/** A sample message with the read receipt "read" in the given style. */
export function SampleMessage({ sender, themeKey, text, textColor, colors }: SampleMessageProps) {
  const tag = { sender, themeKey, createdAt: SAMPLE_CREATED_AT, unread: false };
  return (
    <View
      className={
        sender === 'user' ? 'flex-row-reverse items-center gap-2' : 'flex-row items-center gap-2'
      }
    >
      <BubbleFrame sender={sender} customStyle={colors} className="shrink">
        <View className="flex-row flex-wrap items-end gap-x-2">
          <ThemedText color={textColor}>{text}</ThemedText>
          <EmbeddedReadReceiptTag {...tag} containerClassName="ml-auto" />
        </View>
      </BubbleFrame>
      <ReadReceiptTag {...tag} />
    </View>
  );
}
