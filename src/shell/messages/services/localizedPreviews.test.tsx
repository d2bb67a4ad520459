import { act, renderHook, waitFor } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { generateLastMessageInfo } from '@/roles';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { useLocalizedPreviews } from './localizedPreviews';

test('a change of language writes all previews anew that hold words of the app', async () => {
  await startFreshDatabase();
  const content = JSON.stringify({ type: 'user_image' });
  const picture = { id: 'm', role: 'user', content, createdAt: 5 } as const;
  await MessageRepository.insert('noa', picture);
  const noa = { id: 'noa', name: 'Noa' } as Contact;
  setContacts(() => [{ ...noa, ...generateLastMessageInfo(picture, undefined, noa) }]);
  renderHook(useLocalizedPreviews);

  await act(() => i18n.changeLanguage('ja'));
  await waitFor(() => expect(getContacts()[0]?.lastMessage).toBe('画像を送信しました'));
});
