/*
 * Serialises turns and optional memories into one `<response>` string, escaping each sentence and
 * memory text on the way.
 */
import { toSimplified } from '../phrases';
import type { GroupMemory } from './extractMemoriesFromUserMessages';
import type { GroupReplyMessage } from './createGroupReplyBuilder';

const XML_ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};
/**
 * Replaces in a single pass, so the `&` of an inserted entity is not escaped again: `<` becomes
 * `&lt;`, not `&amp;lt;`.
 */
const escapeXml = (text: string): string =>
  text.replace(/[&<>"']/g, (character) => XML_ENTITIES[character] ?? '');

/** Writes the reply in the XML format that the prompt asks for. */
export function formatGroupReplyAsXml(
  turns: GroupReplyMessage[],
  memories?: GroupMemory[],
): string {
  // Stays undefined without `memories`, which leaves the element out below. An empty array still
  // yields `<memories></memories>`.
  const told = memories?.map(
    ({ member, text }) => `    <memory speakerId="${member.id}">${escapeXml(text)}</memory>\n`,
  );
  return [
    '<response>',
    ...turns.flatMap(({ speaker, sentences }) => [
      `  <turn speakerId="${speaker.id}">`,
      ...sentences.map((sentence) => {
        const text = speaker.isSimplified ? toSimplified(sentence) : sentence;
        return `    <sentence>${escapeXml(text)}</sentence>`;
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
