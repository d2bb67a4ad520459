import { formatTransferAmountForPrompt } from '@/ai';
import { isOwnId } from '@/core/profile/storedIds';
import type { MessageRole } from '@/model';
import type { ContentFields } from './contentFields';

/**
 * Whether the money of a transfer came from who wrote the message. The user is known by id; the role
 * is whoever else paid, under its own id or the server's.
 */
export function hasWriterPaid({ read }: ContentFields, role: MessageRole, userId?: string) {
  const payer = read('transferRoleId');
  return !payer || isOwnId(payer, userId) === (role !== 'assistant');
}

/** How details are put: with their verbs in a sentence, without them in a note. */
const WORDINGS = { sentence: { is: '為', reads: '是' }, note: { is: '', reads: '' } };
type Wording = keyof typeof WORDINGS;

const join = (...details: string[]) => details.filter(Boolean).join('，');

const quote = (label: string, words: string, wording: Wording) =>
  words && `${label}${WORDINGS[wording].reads}「${words}」`;

const describeAmount = (amount: string, wording: Wording) =>
  `金額${WORDINGS[wording].is} ${amount}`;

export const describeTransfer = ({ read, amount }: ContentFields, wording: Wording): string =>
  join(
    amount === undefined ? '' : describeAmount(formatTransferAmountForPrompt(amount), wording),
    quote('備註', read('note'), wording),
  );

export const describeRedPacket = ({ read, amount }: ContentFields, wording: Wording): string =>
  join(
    amount === undefined ? '' : describeAmount(`${amount} Pirra`, wording),
    quote('祝福語', read('blessing'), wording) || quote('名稱', read('redPacketName'), wording),
  );
