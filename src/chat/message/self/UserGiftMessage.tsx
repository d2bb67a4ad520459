import { useTranslation } from '@/core/i18n/useTranslation';
import type { GiftMessageContent } from '@/model';
import { getGiftImageAsset } from '@/ui/gifts';
import { useMessageActions } from '../actions/useMessageActions';
import { GiftCard } from '../cards/GiftCard';
import { MessageContextMenu } from '../menu/MessageContextMenu';
import { useMessageContext } from '../MessageContext';
import { MsgTag } from '../receipt/MsgTag';
import { UserMessageRow } from './UserMessageRow';

const unopenedGiftImage: number = require('../../../../assets/images/gift-message.png');

/**
 * A gift from the user. Has no read receipt, but shows whether the gift is still being sent or
 * could not be sent.
 */
export function UserGiftMessage({ action }: { action: GiftMessageContent }) {
  const { t } = useTranslation();
  const { message, handleOpenGift, delivery } = useMessageContext();
  const { productCode } = action;
  const { onDelete, onQuote } = useMessageActions();
  return (
    <UserMessageRow isWide tag={delivery ? <MsgTag right /> : null}>
      <MessageContextMenu onDelete={onDelete} onQuote={onQuote}>
        <GiftCard
          image={productCode ? getGiftImageAsset(productCode, 'message') : unopenedGiftImage}
          caption={t('送给TA的礼物')}
          onPress={handleOpenGift && (() => handleOpenGift(message.id, productCode))}
        />
      </MessageContextMenu>
    </UserMessageRow>
  );
}
