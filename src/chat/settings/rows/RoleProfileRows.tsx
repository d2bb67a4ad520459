import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { getRolePageRoute } from '../rolePage';
import { LinkRow } from './LinkRow';

/** Links to the role's page, memories and voice, and to the user's persona in this chat. */
export function RoleProfileRows({ contact }: { contact: Contact }) {
  const { t } = useTranslation();
  return (
    <>
      <LinkRow
        contact={contact}
        icon="role"
        title="角色详情"
        {...getRolePageRoute(contact)}
        event={contact.templateId ? 'default_character_detail' : 'character_from_base'}
      />
      <LinkRow
        contact={contact}
        icon="memory"
        title="Ta的记忆"
        pathname="/chat/memories"
        event="character_memory_settings"
      />
      <LinkRow
        contact={contact}
        icon="voice"
        title="Ta的音色"
        pathname="/chat/voice"
        event="chat_voice_settings"
      />
      <LinkRow
        contact={contact}
        icon="persona"
        title="我的人设"
        pathname="/chat/fullscreenInput"
        // `myPersona`, the user's description of themselves, is too long for a route parameter. The
        // editor reads this text from the role's record.
        params={{
          inputId: 'myPersona',
          contactId: contact.id,
          placeholder: t('描述你自己的性格特点，帮助角色更好地了解你'),
        }}
        event="chat_me_settings"
      />
    </>
  );
}
