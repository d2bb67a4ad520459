import type { MessageRecalledByRole } from '@/model';
import { getSoundUrl } from '@/core/uploads';
import { getSpeechPath } from '@/platform/audio';
import { Sticker } from '../content/Sticker';
import { VoiceMessagePlayer } from '../voice';
import { RecalledMessageText } from './RecalledMessageText';

interface RecallMessageContentProps {
  payload: MessageRecalledByRole['originalPayload'];
  /**
   * Called with the number of lines of the text, as soon as the text is on the screen. Not called
   * if the message shows no text, for example for a sticker.
   */
  onLineCountChange: (count: number) => void;
}

const getAudioUrl = (path?: string): string | undefined =>
  path && (/^https?:/.test(path) ? path : getSoundUrl(getSpeechPath(path)));

/** The text, sticker or voice message that a role has recalled. */
export function RecallMessageContent({ payload, onLineCountChange }: RecallMessageContentProps) {
  switch (payload.type) {
    case 'text':
      return (
        <RecalledMessageText content={payload.content} onLineCountChange={onLineCountChange} />
      );
    case 'sticker':
      return <Sticker sticker={payload} />;
    case 'voice_message': {
      const url = payload.url ?? getAudioUrl(payload.remoteUrl);
      // If the audio of a voice message was never generated, show its text.
      return url ? (
        <VoiceMessagePlayer url={url} duration={payload.duration} />
      ) : (
        <RecalledMessageText content={payload.content} onLineCountChange={onLineCountChange} />
      );
    }
    default:
      return null;
  }
}
