import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { atomStore, giftCodeToNameAtom, setContacts } from '@/core/state';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { getGiftCabinetList } from '../cabinet/receivedGifts';
import { sendGift } from '../purchase/sendGift';
import { getGiftList } from './giftApi';
import type { GiftCabinetEntry, GiftProduct } from './records';
import { toGiftCabinetRecord } from './toGiftCabinetRecord';

const get = jest.spyOn(apiClient, 'get');
const post = jest.spyOn(apiClient, 'post');

beforeEach(async () => {
  await i18n.changeLanguage('en');
  get.mockReset();
  post.mockReset();
  setContacts(() => [
    { id: 'noa', name: 'Noa', serverId: 'b1', cid: 'c1' },
    { id: 'new', name: 'New', serverId: 'b2' },
  ]);
});

const deed: GiftProduct = {
  ...{ id: '8', code: 'villa_property_certificate', name: '房產證', description: '?' },
  ...{ price: 5200, sold: 5207, purchasableQuantity: 0 },
  extraFields: [{ key: 'coOwnerName', placeholder: '?', required: true, maxLength: 20 }],
};
const rocket: GiftProduct = {
  ...{ id: '9', code: 'moon_rocket', name: 'Rocket', description: 'Up!', price: 1, sold: 0 },
};

test('gifts are translated, and their names are stored', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  atomStore.set(giftCodeToNameAtom, { old_gift: 'Old' });
  get.mockResolvedValue({ products: [deed, rocket] });
  const gifts = await getGiftList({ contactId: 'noa' });
  expect(gifts).toMatchObject([
    { name: 'Villa Deed', sold: '5,207 sold', weeklyLimit: 0, price: 5200 },
    { name: 'Rocket', description: 'Up!', weeklyLimit: Infinity, extraFields: [] },
  ]);
  expect(gifts[0]!.extraFields).toEqual([
    { ...deed.extraFields![0], placeholder: "Co-owner's name" },
  ]);
  const names = {
    old_gift: 'Old',
    moon_rocket: 'Rocket',
    villa_property_certificate: 'Villa Deed',
  };
  expect(atomStore.get(giftCodeToNameAtom)).toEqual(names);
  get.mockResolvedValue({});
  expect(await getGiftList({ contactId: 'noa' })).toEqual([]);
  expect(atomStore.get(giftCodeToNameAtom)).toEqual(names);
});

test('no requests are sent for a role that the server does not know', async () => {
  const order = { contactId: 'new', idempotencyKey: 'k', items: [] };
  expect(await getGiftList({ contactId: 'new' })).toEqual([]);
  expect(await getGiftCabinetList({ contactId: 'gone' })).toEqual({ records: [] });
  await expect(sendGift(order)).rejects.toThrow('Gift checkout requires botId and cid');
  expect([get.mock.calls, post.mock.calls]).toEqual([[], []]);
});

const entry: GiftCabinetEntry = {
  ...{ orderId: 'o', idempotencyKey: 'k' },
  ...{ id: 'e', giftedAt: new Date(2026, 0, 5, 23).getTime(), productCode: 'oath_ring' },
  ...{ voiceStatus: 'ready', heartVoiceText: 'Yes!' },
};
const audioUrl = `${QINIU_MEDIA_URLS}media/a.wav`;

test.each<[string, Partial<GiftCabinetEntry>, object, string | null]>([
  [
    'a recording of known duration',
    { heartVoiceAudio: { audioUrl, audioDuration: 0 } },
    { length: 0, audioUrl },
    null,
  ],
  [
    'a recording of unknown duration',
    { heartVoiceAudio: { audioUrl } },
    { length: 7, audioUrl },
    'media/a.wav',
  ],
  [
    'a recording on another server',
    { heartVoiceAudio: { audioUrl: '//x.wav' } },
    { length: 7, audioUrl: '//x.wav' },
    'x.wav',
  ],
  [
    'a recording that is not ready',
    { voiceStatus: 'pending', heartVoiceAudio: { audioUrl } },
    {},
    null,
  ],
  ['an invalid time', { giftedAt: NaN }, { date: '' }, null],
])('a cabinet entry with %s', async (_, changes, shown, requestedKey) => {
  get.mockResolvedValue({ duration: 7 });
  const record = await toGiftCabinetRecord({ ...entry, ...changes });
  expect({
    date: record.date,
    length: record.heartVoiceAudioDuration,
    audioUrl: record.heartVoiceAudioUrl,
  }).toEqual({ date: '2026-01-05', ...shown });
  expect(get.mock.calls.map(([, query]) => query)).toEqual(
    requestedKey ? [{ key: requestedKey }] : [],
  );
});

test('a recording can be played even if its duration cannot be fetched', async () => {
  get.mockRejectedValue(new Error('Network Error'));
  const record = await toGiftCabinetRecord({ ...entry, heartVoiceAudio: { audioUrl } });
  expect(record).toMatchObject({ giftId: 'ring', heartVoiceAudioUrl: audioUrl });
  expect(record.heartVoiceAudioDuration).toBeUndefined();
});
