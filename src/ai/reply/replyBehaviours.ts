import { AI_BEHAVIOR_CONFIG } from '../prompt/behaviorConfig';
import type { RoleAction } from './replyAction';
import { toSpokenText } from './toSpokenText';

/**
 * Whether the role blocks the user. A "ban" action only has this effect if the model has given it a
 * high offence level.
 */
export function shouldExecuteBan(actions: readonly RoleAction[]): boolean {
  const banAction = actions.find(({ type }) => type === 'ban');
  const level = Number(banAction?.offense_level ?? 0);
  return banAction !== undefined && level >= AI_BEHAVIOR_CONFIG.SCORE_THRESHOLDS.BAN_EXECUTE;
}

/** Turns text messages into voice messages, for roles that only send voice messages. */
export const convertTextToVoice = (actions: readonly RoleAction[]): RoleAction[] =>
  actions.map((action) => {
    if (action.type !== 'text') return action;
    const { content = '' } = action;
    const speech = typeof content === 'string' ? toSpokenText(content) : content;
    return { ...action, type: 'voice_message', content: speech };
  });
