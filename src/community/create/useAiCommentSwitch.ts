import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { CommunityTracking } from '../home';

interface AiCommentSwitchOptions {
  /** Whether the AI writes comments on this post. */
  isOn: boolean;
  /** The user's default setting for new posts. */
  isOnByDefault: boolean;
  onChange: (isOn: boolean) => void;
  /** Runs an action after the user has confirmed the notice about the costs of AI. */
  runWithAiNotice: (action: () => void) => void;
  tracking: CommunityTracking;
}

/**
 * Provides the switch that lets the AI comment on a new post. If the switch differs from the user's
 * default setting, a notice explains that the switch affects only this post.
 */
export function useAiCommentSwitch({
  isOn,
  isOnByDefault,
  onChange,
  runWithAiNotice,
  tracking,
}: AiCommentSwitchOptions) {
  const [hasClosedScopeNotice, setHasClosedScopeNotice] = useState(false);

  function change(newValue: boolean): void {
    sensorTrack.click(newValue ? 'turn_on_click' : 'turn_off_click', {
      ...tracking,
      content_info: { title: 'auto_comment_enabled' },
    });
    setHasClosedScopeNotice(false);
    // Show the notice only when the switch is turned on, because only AI comments cost money.
    if (newValue) runWithAiNotice(() => onChange(true));
    else onChange(false);
  }

  return {
    change,
    isScopeNoticeVisible: isOn !== isOnByDefault && !hasClosedScopeNotice,
    closeScopeNotice: () => setHasClosedScopeNotice(true),
  };
}
