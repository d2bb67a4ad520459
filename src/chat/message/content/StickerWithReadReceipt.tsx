import { View } from 'react-native';
import type { StickerMessageContent } from '@/model';
import type { MessageSender } from '../bubble/BubbleFrame';
import { EmbeddedReadReceiptTag } from '../receipt/readReceipts';
import { useReadReceiptLabelProps } from '../receipt/useReadReceiptLabelProps';
import { Sticker } from './Sticker';

/**
 * A sticker. If the chat's receipt style is "inside the bubble", the time and the read receipt are
 * shown below the sticker.
 */
export function StickerWithReadReceipt({
  sticker,
  sender,
}: {
  sticker: StickerMessageContent;
  sender: MessageSender;
}) {
  const receiptTagProps = useReadReceiptLabelProps();
  return (
    <View className="items-end gap-1">
      <Sticker sticker={sticker} />
      <EmbeddedReadReceiptTag
        containerClassName="rounded bg-white px-1 py-0.5"
        {...receiptTagProps}
        sender={sender}
        color="#9D9D9D"
      />
    </View>
  );
}
