import type { ReplyAction } from './replyAction';

interface NudgeSettings {
  /** "auto" keeps the text that the model has written, and "custom" replaces it with `text`. */
  mode: 'auto' | 'custom';
  text: string;
}

/** Applies the user's setting to the nudges of a reply. */
export const handlePatUserAction = ({
  actions,
  tapConfig: settings,
}: {
  actions: readonly ReplyAction[];
  tapConfig: NudgeSettings;
}): ReplyAction[] =>
  actions.map((action) =>
    action.type === 'tap' && settings.mode === 'custom'
      ? { ...action, suffix: settings.text }
      : action,
  );
