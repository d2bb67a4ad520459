import type { GroupChatPhrases } from './lines';
import { pickSentencesNotSaidRecently } from './pickSentencesNotSaidRecently';
import type { GroupMember } from './parseGroupMembers';

export interface GroupReplyMessage {
  speaker: GroupMember;
  sentences: string[];
}

export interface GroupReplyBuilder {
  turns: GroupReplyMessage[];
  /** Returns everything that the roles have said, in this round and earlier ones. */
  getSpokenText(): string;
  /** Adds a line of the given kind, preferably one that has not been said yet. */
  say(speaker: GroupMember, kind: keyof GroupChatPhrases, about?: GroupMember): void;
}

export const MAX_MESSAGES_IN_GROUP_REPLY = 6;
export const MIN_MESSAGES_IN_GROUP_REPLY = 3;

export function createGroupReplyBuilder(before: string): GroupReplyBuilder {
  const turns: GroupReplyMessage[] = [];
  const getSaid = () => [before, ...turns.flatMap(({ sentences }) => sentences)].join('\n');
  return {
    turns,
    getSpokenText: getSaid,
    say: (speaker, kind, about) => {
      turns.push({
        speaker,
        sentences: pickSentencesNotSaidRecently(speaker.lines[kind], getSaid(), about?.name),
      });
    },
  };
}
