import { getContacts, setContacts } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { savePersona } from './savePersona';

const CHECK = 'POST /v1/ai/text/check';
const REVIEW = 'POST /v1/ai/content/review';
const SAVE = 'PUT /v1/bot/b1';

const approved = { body: { isApproved: true, hint: [] } };
const refuse = (...hint: string[]) => ({ body: { isApproved: false, hint } });

/** Saves the persona. `saved` contains the texts that were sent to the server. */
async function save(persona: string, responses: Parameters<typeof mockApi>[0]) {
  const saved: unknown[] = [];
  mockApi({
    [CHECK]: approved,
    [REVIEW]: approved,
    [SAVE]: (body) => {
      saved.push(JSON.parse(body as string).userPersona);
      return { body: { id: 'b1' } };
    },
    ...responses,
  });
  const result = await savePersona('mia', persona);
  return { result, saved };
}

const getStoredPersona = () => getContacts()[0]?.myPersona;

beforeEach(() => {
  jest.clearAllMocks();
  setContacts(() => [{ id: 'mia', name: 'Mia', serverId: 'b1', myPersona: 'old' }]);
});

test.each([
  ['an approved text', 'I am Tom', {}, 'I am Tom'],
  ['a text without its sensitive words', 'bad a.c abc', { [CHECK]: refuse('bad', 'a.c') }, '  abc'],
  ['an empty text without moderation', ' \n', { [CHECK]: refuse() }, ''],
])('saves %s', async (_, persona, responses, text) => {
  const { result, saved } = await save(persona, responses);
  expect(result).toEqual({ isSaved: true, text });
  expect(saved).toEqual([text]);
  expect(getStoredPersona()).toBe(text);
  expect(toast.error).not.toHaveBeenCalled();
});

test.each([
  ['moderation refuses it without naming words', { [CHECK]: refuse() }, 'bad me'],
  ['it has only sensitive words', { [CHECK]: refuse('bad', 'me') }, 'bad me'],
  ['the content review refuses it', { [CHECK]: refuse('bad'), [REVIEW]: refuse() }, ' me'],
  ['it cannot be reviewed', { [CHECK]: refuse('bad'), [REVIEW]: { status: 500 } }, ' me'],
  ['the role was deleted on another device', { [SAVE]: { status: 410 } }, 'bad me'],
])('keeps the old persona and shows an error if %s', async (_, responses, text) => {
  const { result, saved } = await save('bad me', responses);
  expect(result).toEqual({ isSaved: false, text });
  expect(saved).toEqual([]);
  expect(getStoredPersona()).toBe('old');
  expect(toast.error).toHaveBeenCalledTimes(1);
});
