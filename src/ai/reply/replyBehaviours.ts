import { AI_BEHAVIOR_CONFIG } from '../prompt/behaviorConfig';
import type { ReplyAction } from './replyAction';
import { toSpeech } from './toSpeech';

/** Whether the role is hurt enough to block the user. Its first "ban" decides. */
export function shouldExecuteBan(actions: readonly ReplyAction[]): boolean {
  const ban = actions.find(({ type }) => type === 'ban');
  const level = Number(ban?.offense_level ?? 0);
  return ban !== undefined && level >= AI_BEHAVIOR_CONFIG.SCORE_THRESHOLDS.BAN_EXECUTE;
}

/** For roles that always speak. */
export const convertTextToVoice = (actions: readonly ReplyAction[]): ReplyAction[] =>
  actions.map((action) => {
    if (action.type !== 'text') return action;
    const { content = '' } = action;
    const speech = typeof content === 'string' ? toSpeech(content) : content;
    return { ...action, type: 'voice_message', content: speech };
  });
