import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText } from '@/ui/kit';
import { RichText } from '@/ui/rich-text';
import { useBubbleLongPress } from '../menu/bubbleLongPress';
import { useMessageContext } from '../MessageContext';
import { EmbeddedReadReceiptSpacer, useReadReceiptTags } from '../receipt/readReceipts';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import { isRightToLeft } from '../receipt/isRightToLeft';
import type { MessageSender } from './BubbleFrame';

interface BubbleTextProps {
  content: string;
  textColor: string;
  sender: MessageSender;
  recalled?: boolean;
}

/**
 * The text in a bubble. If the chat's receipt style is "inside the bubble", the time and the read
 * receipt are shown after the text.
 */
export function BubbleText({ content, textColor, sender, recalled }: BubbleTextProps) {
  const { groupInfo } = useMessageContext();
  const receiptTagProps = useReadReceiptLabelProps();
  const openMenu = useBubbleLongPress();
  const { embeddedTag } = useReadReceiptTags({
    ...receiptTagProps,
    color: textColor,
    sender,
    recalled,
  });
  const receiptSpacer = embeddedTag ? <EmbeddedReadReceiptSpacer /> : null;
  const text = groupInfo ? (
    <ThemedText color={textColor}>
      {content}
      {receiptSpacer}
    </ThemedText>
  ) : (
    <RichText
      content={content}
      textColor={textColor}
      onLongPressLink={openMenu}
      trailingInlineElement={receiptSpacer}
    />
  );
  if (!embeddedTag) return text;
  return (
    <View className="min-w-16">
      {text}
      <View className={cn('absolute bottom-0', isRightToLeft(content) ? '-left-1' : '-right-1')}>
        {embeddedTag}
      </View>
    </View>
  );
}
