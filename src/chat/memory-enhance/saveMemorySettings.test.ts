import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { toMemorySettingsFormValues, type MemorySettingsEdits } from './memorySettingsForm';
import { saveMemorySettings } from './saveMemorySettings';

jest.mock('expo-router', () => ({ router: {} }));

const autoSummary = { enabled: true, interval: 50, summary: 'They met.', lastSummarizedAt: 5 };
const role: Contact = { id: 'role', name: 'Noa', serverId: 'bot', autoSummary };

const save = (edits: MemorySettingsEdits) =>
  saveMemorySettings({
    roleId: 'role',
    form: { ...toMemorySettingsFormValues(role, 'Sum up.'), ...edits },
    edits,
  });

let hint: string[] | undefined;
let putStatus: number;
let onPut: () => void;
let sent: unknown;

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [role]);
  hint = undefined;
  putStatus = 200;
  onPut = () => undefined;
  sent = undefined;
  mockApi({
    'POST /v1/ai/text/check': () => ({ body: { isApproved: !hint, hint: hint ?? [] } }),
    'PUT /v1/bot/bot': (data) => {
      sent = JSON.parse(data as string);
      onPut();
      return { status: putStatus, body: { id: 'bot' } };
    },
  });
});

test('keeps a newer summary that was generated during the save', async () => {
  const newer = { ...autoSummary, summary: 'They met again.', lastSummarizedAt: 9 };
  onPut = () => updateRole('role', { autoSummary: newer });
  await expect(save({ interval: 20, memoryCount: 30 })).resolves.toMatchObject({ isSaved: true });
  expect(sent).toEqual({ contextCount: 30, enableSummary: true, summaryInterval: 20 });
  expect(getContacts()[0]).toMatchObject({
    memoryCount: 30,
    autoSummary: { ...newer, interval: 20, prompt: 'Sum up.' },
  });
});

test.each<[string, MemorySettingsEdits, string[] | undefined, number]>([
  ['an interval that is too short', { interval: 9 }, undefined, 200],
  ['a text that moderation refuses', { summary: 'Bad' }, [], 200],
  ['a role that another device has deleted', { summary: 'Good' }, undefined, 410],
  ['a server that is down', { summary: 'Good' }, undefined, 503],
])('saves nothing for %s', async (_, edits, words, status) => {
  [hint, putStatus] = [words, status];
  await expect(save(edits)).resolves.toMatchObject({ isSaved: false });
  expect(getContacts()[0]).toEqual(role);
  expect(toast.error).toHaveBeenCalled();
});

test('removes sensitive words, also from the form', async () => {
  hint = ['bad '];
  const { cleanedTexts } = await save({ summary: ' A bad day. ' });
  expect(cleanedTexts).toEqual({ summary: 'A day.' });
  expect(getContacts()[0]!.autoSummary).toMatchObject({ summary: 'A day.' });
});
