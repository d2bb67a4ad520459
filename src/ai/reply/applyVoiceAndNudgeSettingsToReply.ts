import { atomStore, configAtom } from '@/core/state';
import type { Contact } from '@/model';
import type { RoleAction } from './replyAction';
import { convertTextToVoice } from './replyBehaviours';
import { handlePatUserAction } from './tapActions';
import { handleTransferMessage } from './transferActions';

/**
 * Applies the settings of the role and the user to a reply. For example, converts all texts to
 * voice messages if the role always speaks.
 */
export function applyVoiceAndNudgeSettingsToReply(
  actions: readonly RoleAction[],
  { id, voice }: Contact,
  profileId: string,
): RoleAction[] {
  const { tapSuffixMode = 'auto', tapSuffixText = '' } = atomStore.get(configAtom);
  const nudgedActions = handlePatUserAction({
    actions,
    tapConfig: { mode: tapSuffixMode, text: tapSuffixText },
  });
  return handleTransferMessage({
    actions: voice?.frequency === 'always' ? convertTextToVoice(nudgedActions) : nudgedActions,
    contactId: id,
    profileId,
  });
}
