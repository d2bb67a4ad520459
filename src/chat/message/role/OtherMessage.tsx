import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { getMessageKindsWith } from '@/model';
import { ThemedText } from '@/ui/kit';
import { getSenderAccessibilityProps } from '../frames/getSenderAccessibilityProps';
import { MessageRowFrame } from '../frames/MessageRowFrame';
import { useMessageContext } from '../MessageContext';
import { parseVisibleRoleMessage } from './parseVisibleRoleMessage';
import { ResMessage } from './ResMessage';
import { RoleAvatar } from './RoleAvatar';
import { VoiceGuide } from './VoiceGuide';

const KINDS_WITH_BUBBLE = getMessageKindsWith('hasBubble');

/** A row with a message from a role. */
export const OtherMessage = memo(function OtherMessage() {
  const { message, contact, groupInfo, convertToAudio } = useMessageContext();
  const action = useMemo(() => parseVisibleRoleMessage(message), [message]);
  if (!action) return null;

  const name = contact?.name;
  const bubble = <ResMessage action={action} error={message.error} name={name} />;
  // Suggest choosing a voice only if the chat supports voice messages.
  const shouldSuggestVoice = message.showVoiceGuide && !contact?.voice?.frequency && convertToAudio;
  return (
    <MessageRowFrame>
      {KINDS_WITH_BUBBLE.has(action.type) ? (
        <View {...getSenderAccessibilityProps(name)} className="flex-row gap-2 pr-4">
          <RoleAvatar />
          <View className="flex-1">
            {groupInfo && name ? (
              <ThemedText
                type="sm"
                numberOfLines={1}
                className="-ml-1 mb-1 max-w-full self-start overflow-hidden rounded bg-surface/50 px-1 text-text/70"
              >
                {name}
              </ThemedText>
            ) : null}
            {bubble}
          </View>
        </View>
      ) : (
        bubble
      )}
      {contact && shouldSuggestVoice ? <VoiceGuide id={contact.id} /> : null}
    </MessageRowFrame>
  );
});
