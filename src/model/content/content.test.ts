/*
 * Checks how the layers of message schemas differ: what stored contents may hold, what the server
 * and AI action schemas refuse or drop, and how values in model replies are adjusted. Most cases
 * are table rows that pair a small literal with a schema and the expected outcome.
 * `parseMessageContent` is tested apart from the schemas, because it checks no field except
 * `type`. The last test ties the recall schemas to the property table in `kinds`, so a change to
 * one needs the same change in the other.
 */
import { transferActionSchema, redPacketActionSchema, textActionSchema } from './actions';
import { promptActionsArraySchema, promptActionSchema } from './promptActions';
import { getMessageKindsWith } from './kinds';
import { parseMessageContent } from './parseMessageContent';
import { roleRecalledMessageActionSchema, userRecalledMessageActionSchema } from './recalled';
import { aiActionSchema } from './replyActions';
import { serverMsgSchema } from './server';

// Most of these inputs do not begin with a brace and are never parsed. `{"a":1}` is valid JSON but
// has no string `type`, and `{broken` makes `JSON.parse` throw; both fall back to the raw text.
it.each(['hello', '42', 'true', 'null', '"quoted"', '[1]', '{"a":1}', '{broken', ''])(
  'parses %j as a text message with that text',
  (content) => {
    expect(parseMessageContent(content)).toEqual({ type: 'text', content });
  },
);

it('parses an action with its quote and its group fields', () => {
  const action = { type: 'text', content: 'hi', quotedMessage: { id: 'q' }, groupSenderId: 'r' };
  expect(parseMessageContent(JSON.stringify(action))).toEqual(action);
});

/**
 * Holds just the required fields, so the table below can add `senderName: null` to show that an
 * optional field may be absent but not null.
 */
const redPacket = {
  type: 'red_packet',
  id: 'i',
  redPacketId: 'r',
  redPacketName: 'n',
  amount: 1,
  redPacketType: 'fixed',
  blessing: 'b',
  currencyType: 'pirra',
  status: 'issued',
  senderId: 's',
};
const recalledVoice = {
  type: 'recalled_message',
  originalType: 'user_voice',
  originalPayload: { type: 'user_voice', url: 'u', duration: 2 },
  recallState: 'seen',
  recalledAt: 1,
};

// Rows that repeat a value with `serverMsgSchema` show that a content can be valid on the device
// and still be refused for upload.
it.each([
  ['a text without words', { type: 'text', content: '' }, textActionSchema, true],
  ['a text without words', { type: 'text', content: '' }, serverMsgSchema, false],
  ['a transfer without a note', { type: 'transfer', amount: 5 }, transferActionSchema, true],
  ['a transfer without a note', { type: 'transfer', amount: 5 }, serverMsgSchema, false],
  ['a recalled recording', recalledVoice, userRecalledMessageActionSchema, true],
  ['a recalled recording', recalledVoice, serverMsgSchema, false],
  ['a red packet without a sender name', redPacket, redPacketActionSchema, true],
  [
    'a null for an optional field',
    { ...redPacket, senderName: null },
    redPacketActionSchema,
    false,
  ],
  ['an unknown kind', { type: 'dance' }, serverMsgSchema, false],
])('%s: %j', (_, value, schema, isAccepted) => {
  expect(schema.safeParse(value).success).toBe(isAccepted);
});

// These values parse successfully, but undeclared fields vanish without an error.
// `promptActionSchema` does declare `importance_score`, so the weight is lost only in
// `aiActionSchema`.
it.each([
  [
    'a quote',
    serverMsgSchema,
    { type: 'text', content: 'hi', quotedMessage: { id: 'q' } },
    { type: 'text', content: 'hi' },
  ],
  [
    "a gift's price",
    serverMsgSchema,
    {
      type: 'gift',
      productCode: 'p',
      giftAction: 'send',
      message: '',
      cabinetEntryId: '',
      orderId: 'o',
      price: 5,
    },
    {
      type: 'gift',
      productCode: 'p',
      giftAction: 'send',
      message: '',
      cabinetEntryId: '',
      orderId: 'o',
    },
  ],
  [
    'the weight of a memory',
    aiActionSchema,
    { type: 'create_memory', memory_content: 'm', importance_score: 3 },
    { type: 'create_memory', memory_content: 'm' },
  ],
])('drops %s', (_, schema, value, expected) => {
  expect(schema.parse(value)).toEqual(expected);
});

it('limits numbers in replies', () => {
  // Out-of-range levels are clamped, not rejected: 14 becomes min(10, max(0, 14)) = 10, and -3
  // becomes 0.
  const levels = [14, -3, 4].map((offense_level) =>
    promptActionSchema.parse({ type: 'ban', offense_level }),
  );
  expect(levels).toMatchObject([{ offense_level: 10 }, { offense_level: 0 }, { offense_level: 4 }]);
  expect(promptActionSchema.parse({ type: 'transfer', amount: 1 })).toHaveProperty('note', '');
});

it('requires a text, a recalled message or a ban in a reply', () => {
  // The empty suffix makes the tap itself valid, so the first issue comes from the check on the
  // whole array.
  const tap = { type: 'tap', suffix: '' };
  expect(promptActionsArraySchema.safeParse([tap]).error?.issues[0]?.message).toBe(
    'At least one text, recalled_message, or ban action is required',
  );
  expect(promptActionsArraySchema.safeParse([tap, { type: 'ban' }]).success).toBe(true);
});

it('has a schema for each kind that can be recalled', () => {
  const recallableKinds = [userRecalledMessageActionSchema, roleRecalledMessageActionSchema].map(
    ({ shape }) => new Set<string>(shape.originalType.options),
  );
  // Sets are compared without regard to order, so the enums may list the kinds in a different
  // order than the table.
  expect(recallableKinds).toEqual([
    getMessageKindsWith('isRecallableByUser'),
    getMessageKindsWith('isRecallableByRole'),
  ]);
});
