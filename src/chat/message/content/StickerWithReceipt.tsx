import { View } from 'react-native';
import type { StickerAction } from '@/model';
import type { MessageSender } from '../bubble/BubbleFrame';
import { EmbeddedReadReceiptTag } from '../receipt/readReceipts';
import { useReceiptTagProps } from '../receipt/useReceiptTagProps';
import { Sticker } from './Sticker';

/**
 * A sticker. If the chat's receipt style is "inside the bubble", the time and the read receipt are
 * shown below the sticker.
 */
export function StickerWithReceipt({
  sticker,
  sender,
}: {
  sticker: StickerAction;
  sender: MessageSender;
}) {
  const receiptTagProps = useReceiptTagProps();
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
