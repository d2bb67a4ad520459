import { router } from 'expo-router';
import { useState } from 'react';
import { GiftOpenOverlay, type PageTrackInfo } from '@/gift-shop';
import { parseMessageContent, type LocalMessage } from '@/model';
import type { UseChatResult } from '../../session/types';

interface OpenedGiftProps {
  chatId: string;
  /**
   * The message with the gift, as it was before the gift was opened. Opening the gift changes only
   * `giftAction`, which the overlay does not show.
   */
  message: LocalMessage;
  productCode: string;
  page?: PageTrackInfo;
}

/** Shows the animation and the content of a gift, from the first render until the user closes it. */
function OpenedGift({ chatId, message, productCode, page }: OpenedGiftProps) {
  // Do not unmount the overlay when it closes, so that the gift stays visible while it fades out.
  const [isVisible, setIsVisible] = useState(true);
  const close = () => setIsVisible(false);

  /** Opens the role's gift cabinet, where the user can play the voice message of the gift. */
  const openCabinet = () => {
    close();
    const gift = parseMessageContent(message.content);
    const cabinetEntryId = gift.type === 'gift' ? gift.cabinetEntryId : '';
    const params = cabinetEntryId ? { contactId: chatId, cabinetEntryId } : { contactId: chatId };
    router.push({ pathname: '/gift-shop/cabinet', params });
  };
  return (
    <GiftOpenOverlay
      visible={isVisible}
      message={message}
      giftType={productCode}
      pageInfo={page}
      onClose={close}
      onListenHeart={openCabinet}
    />
  );
}

interface GiftOpeningInput {
  chatId: string;
  chat: Pick<UseChatResult, 'messages' | 'handleOpenGift'>;
  page?: PageTrackInfo;
}

/** Returns a function that opens a gift, and the modal that shows it. */
export function useGiftOpening({ chatId, chat, page }: GiftOpeningInput) {
  /** `openedAt` is a React key. If the user opens the same gift again, the animation restarts. */
  const [opened, setOpened] = useState<{ gift: OpenedGiftProps; openedAt: number }>();

  const open = (messageId: string, productCode: string) => {
    // Mark the gift as opened, even if the code below cannot show the animation.
    chat.handleOpenGift(messageId);
    const message = chat.messages.find(({ id }) => id === messageId);
    if (!message || !productCode) return;
    setOpened({ gift: { chatId, message, productCode, page }, openedAt: Date.now() });
  };
  return { open, modal: opened ? <OpenedGift key={opened.openedAt} {...opened.gift} /> : null };
}
