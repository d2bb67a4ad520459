import { router } from 'expo-router';
import { useState } from 'react';
import { GiftOpenOverlay, type PageTrackInfo } from '@/gift-shop';
import { readContent, type LocalMessage } from '@/model';
import type { UseChatResult } from '../../session/types';

interface GiftOpeningInput {
  chatId: string;
  chat: Pick<UseChatResult, 'messages' | 'handleOpenGift'>;
  page?: PageTrackInfo;
}

interface Opening {
  message: LocalMessage;
  giftType: string;
  page?: PageTrackInfo;
  /** Each has a show of its own, also of the same gift. */
  at: number;
}

/** Opens a gift that is pressed, and shows what was in it. */
export function useGiftOpening({ chatId, chat, page }: GiftOpeningInput) {
  const [opening, setOpening] = useState<Opening>();
  // What was shown stays to be seen while it fades out.
  const [isShown, setIsShown] = useState(false);
  const close = () => setIsShown(false);

  const open = (messageId: string, giftType: string) => {
    chat.handleOpenGift(messageId);
    const message = chat.messages.find(({ id }) => id === messageId);
    if (!message || !giftType) return;
    setOpening({ message, giftType, page, at: Date.now() });
    setIsShown(true);
  };
  const listen = ({ message }: Opening) => {
    close();
    const gift = readContent(message.content);
    const cabinetEntryId = gift?.type === 'gift' ? gift.cabinetEntryId : '';
    router.push({
      pathname: '/gift-shop/cabinet',
      params: { contactId: chatId, ...(cabinetEntryId && { cabinetEntryId }) },
    } as never);
  };

  return {
    open,
    overlay: opening ? (
      <GiftOpenOverlay
        key={opening.at}
        visible={isShown}
        message={opening.message}
        giftType={opening.giftType}
        pageInfo={opening.page}
        onClose={close}
        onListenHeart={() => listen(opening)}
      />
    ) : null,
  };
}
