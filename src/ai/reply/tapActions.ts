import type { RoleAction } from './replyAction';

interface NudgeTextSettings {
  /**
   * Who writes the text after "X nudged Y": the AI ("auto"), or the user ("custom"), whose text is
   * in `text`.
   */
  mode: 'auto' | 'custom';
  text: string;
}

/**
 * If the user has set a custom text for nudges ("X nudged Y"), puts this text into the nudges of a
 * role's reply. "Tap" and "pat" are other names for a nudge.
 */
export const handlePatUserAction = ({
  actions,
  tapConfig: settings,
}: {
  actions: readonly RoleAction[];
  tapConfig: NudgeTextSettings;
}): RoleAction[] =>
  actions.map((action) =>
    action.type === 'tap' && settings.mode === 'custom'
      ? { ...action, suffix: settings.text }
      : action,
  );
