import type { ReplyAction } from './replyAction';

interface TapConfig {
  /** "custom" puts the user's own words in place of the model's. */
  mode: 'auto' | 'custom';
  text: string;
}

/** Gives the taps of a reply their words. */
export const handlePatUserAction = ({
  actions,
  tapConfig,
}: {
  actions: readonly ReplyAction[];
  tapConfig: TapConfig;
}): ReplyAction[] =>
  actions.map((action) =>
    action.type === 'tap' && tapConfig.mode === 'custom'
      ? { ...action, suffix: tapConfig.text }
      : action,
  );
