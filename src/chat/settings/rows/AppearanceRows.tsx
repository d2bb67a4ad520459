import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { ChatSettingIcon } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { useChatStyle } from '../../style/useChatStyle';
import { pickChatBackground } from '../pickChatBackground';
import { LinkRow, SettingValueWithArrow } from './LinkRow';
import { BackgroundPreview, BubbleStylePreview, ReadReceiptPreview } from './previews';

interface AppearanceRowsProps {
  contact: Contact;
  onBackgroundChange: (address: string) => void;
}

/** Settings for the appearance of a chat, and a link to the chat's search. */
export function AppearanceRows({ contact, onBackgroundChange }: AppearanceRowsProps) {
  const { t } = useTranslation();
  const { bubbleTheme, customBubbleStyle, readReceiptStyleKey } = useChatStyle(
    contact.cid,
  ).resolvedStyle;
  return (
    <>
      <SettingRow
        title={t('聊天背景')}
        icon={<ChatSettingIcon name="background" />}
        right={
          <SettingValueWithArrow>
            <BackgroundPreview background={contact.background ?? ''} />
          </SettingValueWithArrow>
        }
        onPress={() => {
          sensorTrack.click('edit_character_click', {
            content_info: { content: 'chat_background_image' },
          });
          void pickChatBackground(onBackgroundChange, contact.id);
        }}
      />
      <LinkRow
        contact={contact}
        icon="bubble"
        title="聊天气泡"
        pathname="/chat/chat-bubble"
        event="chat_bubble_settings"
        preview={
          <BubbleStylePreview bubbleTheme={bubbleTheme} customBubbleStyle={customBubbleStyle} />
        }
      />
      <LinkRow
        contact={contact}
        icon="read-receipt"
        title="已读样式"
        pathname="/chat/read-receipt-style"
        event="chat_read_style_settings"
        preview={<ReadReceiptPreview styleKey={readReceiptStyleKey} />}
      />
      <LinkRow
        contact={contact}
        icon="search"
        title="查找聊天内容"
        pathname="/chat/search"
        event="chat_search"
      />
    </>
  );
}
