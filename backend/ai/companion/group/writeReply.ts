/*
 * Turns are written in the order given, one element per sentence, followed by the optional
 * memories, and the result is a single XML string.
 */
import { toSimplified } from '../phrases';
import type { GroupMemory } from './composeMemories';
import type { Turn } from './createRound';

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};
/**
 * One pass over the text leaves inserted entities alone: "<" becomes "&lt;", while a later,
 * separate replacement of "&" would make it "&amp;lt;".
 */
const escape = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => entities[character] ?? '');

/** Writes the reply in the XML format that the prompt asks for. */
export function writeReply(turns: Turn[], memories?: GroupMemory[]): string {
  // Without `memories` this stays undefined and the reply has no such element, but an empty array
  // still produces an empty one.
  const told = memories?.map(
    ({ member, text }) => `    <memory speakerId="${member.id}">${escape(text)}</memory>\n`,
  );
  return [
    '<response>',
    ...turns.flatMap(({ speaker, sentences }) => [
      `  <turn speakerId="${speaker.id}">`,
      ...sentences.map((sentence) => {
        const text = speaker.isSimplified ? toSimplified(sentence) : sentence;
        return `    <sentence>${escape(text)}</sentence>`;
      }),
      '  </turn>',
    ]),
    ...(told
      ? [
          told.length > 0
            ? `  <memories>\n${told.join('')}  </memories>`
            : '  <memories></memories>',
        ]
      : []),
    '</response>',
  ].join('\n');
}
