import { roleRecalledMessageActionSchema, type Contact } from '@/model';
import { sanitizeRoleRecallInnerThoughts } from '@/store/sync';
import type { RoleActionKindWithDailyLimit } from '../../prompt/limitedActions';
import { getFrequencySettings } from '../../prompt/frequency';
import { isRoleAction, type RoleAction } from '../../reply/replyAction';
import { DAILY_ACTION_LIMITS } from './dailyLimits';
import { getCountRecord, saveActionRateLimitRecord } from './dailyRecord';

function isValidRecallAction(action: RoleAction): boolean {
  const recall = roleRecalledMessageActionSchema.safeParse(action);
  return recall.success && sanitizeRoleRecallInnerThoughts(recall.data.innerThoughts) !== null;
}

/**
 * Removes the actions that the role's settings or daily limits forbid. Counts the remaining actions
 * towards the limits.
 */
export function processAndCountActions(
  actions: readonly RoleAction[],
  contact: Contact,
): RoleAction[] {
  const { id, allowTransfer } = contact;
  const { stickersFrequency, pokeFrequency } = getFrequencySettings(contact);
  const record = getCountRecord(id);
  const countIfAllowed = (kind: RoleActionKindWithDailyLimit): boolean => {
    if (record.counts[kind] >= DAILY_ACTION_LIMITS[kind]) return false;
    record.counts[kind]++;
    return true;
  };

  const allowedActions = actions.flatMap((action): RoleAction[] => {
    switch (action.type) {
      case 'red_packet':
        return [];
      case 'sticker':
        return stickersFrequency === 'never' ? [] : [action];
      case 'transfer': {
        const isZeroAmount = action.amount !== undefined && Number(action.amount) <= 0;
        return allowTransfer !== false && !isZeroAmount && countIfAllowed('transfer')
          ? [action]
          : [];
      }
      case 'tap':
        return pokeFrequency !== 'never' && countIfAllowed('tap') ? [action] : [];
      case 'recalled_message':
        if (isValidRecallAction(action) && countIfAllowed('recalled')) return [action];
        // The recall is invalid or exceeds the daily limit, so send the message without recalling
        // it.
        return isRoleAction(action.originalPayload) ? [action.originalPayload] : [];
      default:
        return [action];
    }
  });
  saveActionRateLimitRecord(id, record);
  return allowedActions;
}
