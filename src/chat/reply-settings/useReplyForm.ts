import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getFrequencySettings } from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { getSessionGeneration } from '@/core/events';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { updateContactToServer } from '@/roles/contacts';
import type { ReplyForm } from './choices';

const FAILED = '保存失败，请稍后重试';

type Form = ReplyForm & Pick<Contact, 'msgRange'>;

/** What holds where the role says nothing is only shown: it is not stored unless it is chosen. */
const readForm = (contact: Contact): Form => ({
  ...getFrequencySettings(contact),
  momentFrequency: contact.momentFrequency ?? 'sometimes',
  disableActionDescription: contact.disableActionDescription ?? true,
  allowTransfer: contact.allowTransfer ?? true,
  languageCode: contact.languageCode ?? 'zh-TW',
  msgRange: contact.msgRange,
});

function trackSaved({ id, name }: Contact, { languageCode, allowTransfer }: Partial<Form>): void {
  const track = (content: string, title: string) =>
    sensorTrack.click('edit_settings_click', {
      content_info: { content, title },
      page_info: { id, title: name, type: 'ROLE' },
    });
  if (languageCode !== undefined) track(languageCode, 'language');
  if (allowTransfer !== undefined) track(allowTransfer ? 'on' : 'off', 'transfer');
}

/** How a role replies. Each value is saved by itself, and changes when the server has it. */
export function useReplyForm(contact: Contact) {
  const { t } = useTranslation();
  const [form, setForm] = useState(() => readForm(contact));
  const counts = useRef({ started: 0, written: new Map<keyof Form, number>() });

  const save = async <Field extends keyof Form>(
    field: Field,
    value: Form[Field],
  ): Promise<void> => {
    const session = getSessionGeneration();
    const { written } = counts.current;
    const turn = (counts.current.started += 1);
    try {
      const { success, hasDeletedOnServer, error } = await updateContactToServer({
        serverId: contact.serverId,
        updateInfo: { [field]: value },
      });
      if (session !== getSessionGeneration()) return;
      if (!success) {
        const words = hasDeletedOnServer ? '当前角色已在其他设备删除，请重新创建角色' : FAILED;
        return tellOnce(error, t(words));
      }
      // The answer to a later choice may have come before this one.
      if (turn < (written.get(field) ?? 0)) return;
      written.set(field, turn);
      setForm((shown) => ({ ...shown, [field]: value }));
      changeRole(contact.id, { [field]: value });
      trackSaved(contact, { [field]: value });
    } catch (error) {
      tellOnce(error, t(FAILED));
    }
  };
  return { form, save };
}
