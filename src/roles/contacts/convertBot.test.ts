import type { Contact } from '@/model';
import { toBirthdayDateInput } from './botFieldFormats';
import type { BotRecord } from './botRecord';
import { convertBotDetailToClient, convertContactToClient } from './convertBotToContact';
import { convertContactToServer, type ContactChanges } from './convertContactToBot';

it.each<[ContactChanges, BotRecord]>([
  [{ voice: { frequency: 'never' } as Contact['voice'] }, { voiceFrequency: 'never', voiceId: '' }],
  [{ voice: null }, { voiceId: '' }],
  [{ backgrounds: [] }, { backgroundImages: [] }],
  [{ backgrounds: [...'1234567', ''] }, { backgroundImages: [...'12345'] }],
  [{ greeting: '', name: 'Mei' }, { nickname: 'Mei' }],
  [{ creationMode: 'basic', age: '18' }, { creationMode: 'BASIC' }],
  [
    { creationMode: 'professional', age: '18', height: '180', birthday: '2000-02-29' },
    { creationMode: 'PROFESSIONAL', age: '18', height: '180cm', birthday: '02-29' },
  ],
  [{ creationMode: 'professional', height: 'tall' }, { creationMode: 'PROFESSIONAL' }],
  [
    { languageCode: 'ind', gender: 'other' },
    { languageCode: 'id', gender: 'NEUTRAL' },
  ],
  [
    { memoryCount: 150, greeting: 'x'.repeat(101) },
    { contextCount: 100, greeting: 'x'.repeat(100) },
  ],
  [{ memoryCount: 0 }, { contextCount: 0 }],
  [{ autoSummary: { enabled: false, interval: 3 } }, { enableSummary: false, summaryInterval: 10 }],
  [
    { disableActionDescription: true, blocked: false },
    { allowActionDesc: false, blocked: false },
  ],
  [{ blockedByUser: true, memories: 'a', lastMessage: 'b', cid: 'c', serverId: 's' }, {}],
])('converts %j for a request to %j', (role, body) => {
  const before = JSON.stringify(role);
  expect(convertContactToServer(role)).toEqual(body);
  expect(JSON.stringify(role)).toBe(before);
});

it.each<[BotRecord, Partial<Contact>]>([
  [
    { id: 'b1', clientBotId: '' },
    { id: 'b1', serverId: 'b1' },
  ],
  [
    { id: 'b1', clientBotId: 'c1' },
    { id: 'c1', serverId: 'b1' },
  ],
  [{ maxReplies: 7 }, { msgRange: [7, 7] }],
  [{ minReplies: null, maxReplies: null }, { msgRange: [1, 1] }],
  [
    { enableSummary: true },
    {
      autoSummary: { enabled: true, interval: 50, lastSummaryIndex: 0, prompt: '', summary: '' },
    },
  ],
  [
    { gender: 'X' as 'MALE', height: '175cm', birthday: '1999-12-31' },
    { height: '175', birthday: '12-31' },
  ],
  [
    { birthday: 'in May', greeting: '' },
    { birthday: 'in May', greeting: '' },
  ],
  [{ allowPoke: false, allowStickers: 'no' as unknown as boolean }, { disableTap: true }],
  [
    { backgroundImage: 'one', languageCode: 'id' },
    { backgrounds: ['one'], languageCode: 'ind' },
  ],
  [{ status: 'ACTIVE', canChat: null }, { reviewStatus: 'ACTIVE' }],
  [{ reviewStatus: 'NEW', status: 'ACTIVE' }, {}],
])('converts the bot %j to %j', (bot, role) => {
  expect(convertContactToClient(bot)).toEqual(role);
});

it('clears the images of a bot that has none', () => {
  expect(convertBotDetailToClient({ id: 'b', backgroundImage: 'old' })).toEqual({
    id: 'b',
    serverId: 'b',
    avatar: '',
    backgrounds: [],
  });
});

it.each([
  ['03-15', '2004-03-15'],
  [' 2000-02-29 ', '2000-02-29'],
  ['', '2004-09-02'],
  ['May', '2004-09-02'],
])('converts the birthday %j for date pickers to %s', (birthday, date) => {
  expect(toBirthdayDateInput(birthday)).toBe(date);
});
