import type { ReplyAction } from './replyAction';

interface TapConfig {
  /** "custom" replaces the model's text with the user's own. */
  mode: 'auto' | 'custom';
  text: string;
}

/** Applies the user's setting to the nudges of a reply. */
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
