import { router } from 'expo-router';
import { useState } from 'react';
import { GiftOpenOverlay, type PageTrackInfo } from '@/gift-shop';
import { parseMessageContent, type LocalMessage } from '@/model';
import type { UseChatResult } from '../../session/types';

interface GiftOpeningInput {
  chatId: string;
  chat: Pick<UseChatResult, 'messages' | 'handleOpenGift'>;
  page?: PageTrackInfo;
}

interface OpenedGift {
  /**
   * The message with the gift, as it was before the gift was opened. Opening the gift changes only
   * `giftAction`, which the overlay does not show.
   */
  message: LocalMessage;
  productCode: string;
  /**
   * The page for analytics events. Must stay the same object until the gift closes, because each
   * new object is counted as another page view.
   */
  page?: PageTrackInfo;
  /**
   * The time of the press, which is the overlay's React key. If the user opens the same gift again,
   * the new key restarts the animation.
   */
  openedAt: number;
}

/**
 * Returns a function that opens a gift, and the element that shows its animation and content. The
 * element is null until a gift is opened.
 */
export function useGiftOpening({ chatId, chat, page }: GiftOpeningInput) {
  const [openedGift, setOpenedGift] = useState<OpenedGift>();
  // This state is separate from `openedGift`, so that the content of the gift stays visible while
  // the overlay fades out.
  const [isVisible, setIsVisible] = useState(false);
  const close = () => setIsVisible(false);

  const open = (messageId: string, productCode: string) => {
    // Mark the gift as opened, even if the code below cannot show the animation.
    chat.handleOpenGift(messageId);
    const message = chat.messages.find(({ id }) => id === messageId);
    if (!message || !productCode) return;
    setOpenedGift({ message, productCode, page, openedAt: Date.now() });
    setIsVisible(true);
  };
  /** Opens the role's gift cabinet, where the user can play the voice message of the gift. */
  const openCabinet = ({ message }: OpenedGift) => {
    close();
    const gift = parseMessageContent(message.content);
    const cabinetEntryId = gift.type === 'gift' ? gift.cabinetEntryId : '';
    const params = cabinetEntryId ? { contactId: chatId, cabinetEntryId } : { contactId: chatId };
    router.push({ pathname: '/gift-shop/cabinet', params });
  };

  return {
    open,
    overlay: openedGift ? (
      <GiftOpenOverlay
        key={openedGift.openedAt}
        visible={isVisible}
        message={openedGift.message}
        giftType={openedGift.productCode}
        pageInfo={openedGift.page}
        onClose={close}
        onListenHeart={() => openCabinet(openedGift)}
      />
    ) : null,
  };
}
