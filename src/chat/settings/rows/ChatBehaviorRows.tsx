import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { ChatSettingIcon } from '@/ui/icons';
import { SettingRow } from '@/ui/kit';
import { useRedDot } from '../../composer/actions/useRedDot';
import { LinkRow } from './LinkRow';

interface ChatBehaviorRowsProps {
  contact: Contact;
  onTogglePin: (isOn: boolean) => void;
  onToggleBlock: (isOn: boolean) => void;
}

/** Settings for the role's replies, and switches to pin the chat and to block the role. */
export function ChatBehaviorRows({ contact, onTogglePin, onToggleBlock }: ChatBehaviorRowsProps) {
  const { t } = useTranslation();
  const { markAsRead } = useRedDot();
  return (
    <>
      <LinkRow
        contact={contact}
        icon="response"
        title="回复设置"
        pathname="/chat/response-settings"
        event="chat_replay_settings"
        isAnonymous
        onOpen={() => markAsRead('response_settings')}
      />
      <LinkRow
        contact={contact}
        icon="memory-enhance"
        title="记忆增强"
        pathname="/chat/memoryEnhance"
        event="chat_memory_enhance"
        isAnonymous
      />
      <SettingRow
        title={t('置顶聊天')}
        icon={<ChatSettingIcon name="pin" />}
        isOn={contact.pinned ?? false}
        onToggle={onTogglePin}
      />
      <SettingRow
        title={t('加入黑名单')}
        icon={<ChatSettingIcon name="block" />}
        isOn={contact.blockedByUser ?? false}
        onToggle={onToggleBlock}
      />
    </>
  );
}
