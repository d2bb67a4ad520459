import { roleRecalledMessageActionSchema, type Contact } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store/sync';
import type { LimitedActionKind } from '../../prompt/actionLimits';
import { getFrequencySettings } from '../../prompt/frequency';
import { isReplyAction, type ReplyAction } from '../../reply/replyAction';
import { DAILY_LIMITS } from './dailyLimits';
import { getCountRecord, saveCountRecord } from './dailyRecord';

function isRecall(action: ReplyAction): boolean {
  const recall = roleRecalledMessageActionSchema.safeParse(action);
  return recall.success && sanitizeRoleRecallInnerThoughts(recall.data.innerThoughts) !== null;
}

/** What of a reply the role's settings and its daily limits let through. */
export function processAndCountActions(
  actions: readonly ReplyAction[],
  contact: Contact,
): ReplyAction[] {
  const { id, allowTransfer } = contact;
  const { stickersFrequency, pokeFrequency } = getFrequencySettings(contact);
  const record = getCountRecord(id);
  const takeOne = (kind: LimitedActionKind): boolean => {
    if (record.counts[kind] >= DAILY_LIMITS[kind]) return false;
    record.counts[kind]++;
    return true;
  };

  const passed = actions.flatMap((action): ReplyAction[] => {
    switch (action.type) {
      case 'red_packet':
        return [];
      case 'sticker':
        return stickersFrequency === 'never' ? [] : [action];
      case 'transfer': {
        const isNothing = action.amount !== undefined && Number(action.amount) <= 0;
        return allowTransfer !== false && !isNothing && takeOne('transfer') ? [action] : [];
      }
      case 'tap':
        return pokeFrequency !== 'never' && takeOne('tap') ? [action] : [];
      case 'recalled_message':
        if (isRecall(action) && takeOne('recalled')) return [action];
        // Otherwise the role says it and leaves it at that.
        return isReplyAction(action.originalPayload) ? [action.originalPayload] : [];
      default:
        return [action];
    }
  });
  saveCountRecord(id, record);
  return passed;
}
