import type { GroupMemory } from './composeMemories';
import type { Turn } from './createTalk';

const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};
const escape = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => entities[character] ?? '');

/** The reply in the form that the prompt asks for. */
export function writeReply(turns: Turn[], memories?: GroupMemory[]): string {
  const told = memories?.map(
    ({ member, text }) => `    <memory speakerId="${member.id}">${escape(text)}</memory>\n`,
  );
  return [
    '<response>',
    ...turns.flatMap(({ speaker, sentences }) => [
      `  <turn speakerId="${speaker.id}">`,
      ...sentences.map((sentence) => `    <sentence>${escape(sentence)}</sentence>`),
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
