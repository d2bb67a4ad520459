import type { RoleRecalledMessageAction } from '@/model';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { getTtsPathName } from '@/platform/audio';
import { Sticker } from '../content/Sticker';
import { VoiceMessagePlayer } from '../voice';
import { RecalledText } from './RecalledText';

interface RecallMessageContentProps {
  payload: RoleRecalledMessageAction['originalPayload'];
  /** 0 for what is no text. */
  onLineCount: (count: number) => void;
}

const toAddress = (path?: string): string | undefined =>
  path && (/^https?:/.test(path) ? path : QINIU_MEDIA_URLS + getTtsPathName(path));

/** What the role had sent, as it was. */
export function RecallMessageContent({ payload, onLineCount }: RecallMessageContentProps) {
  switch (payload.type) {
    case 'text':
      return <RecalledText content={payload.content} onLineCount={onLineCount} />;
    case 'sticker':
      return <Sticker sticker={payload} />;
    case 'voice_message': {
      const url = payload.url ?? toAddress(payload.remoteUrl);
      // What was never spoken can still be read.
      return url ? (
        <VoiceMessagePlayer url={url} duration={payload.duration} />
      ) : (
        <RecalledText content={payload.content} onLineCount={onLineCount} />
      );
    }
    default:
      return null;
  }
}
