import { buildReplyFromParts } from './buildReplyFromParts';
import { parseReplyInAnyFormat, parseReplyInValidJson } from './parseReplyInAnyFormat';
import { removeCodeFencesAndEscapes } from './removeCodeFencesAndEscapes';
import type { ParsedAiResponse } from './replyAction';
import { robustParseToArray } from './robustParseToArray';

interface ParseReplyOptions {
  /** The role's name. Some models write the name before each line, as in a script. */
  name?: string;
  /**
   * Asks a model to rewrite the reply in valid JSON. Called if the parser may have misread the
   * reply.
   */
  repair?: () => Promise<string>;
}

/**
 * Parses a role's reply from a model's response. If the reply contains broken JSON, may ask a model
 * once to repair it. Resolves to undefined if the response contains no usable action. Rejects only
 * if `repair` rejects and the broken reply contains no usable action.
 */
export async function parseModelReply(
  response: string,
  { name: roleName = '', repair }: ParseReplyOptions = {},
): Promise<ParsedAiResponse | undefined> {
  const text = removeCodeFencesAndEscapes(response);
  const { reply, needsRepair } = parseReplyInAnyFormat(text, roleName);
  if (!repair || !needsRepair) return reply;

  let repaired: string;
  try {
    repaired = await repair();
  } catch (error) {
    if (!reply) throw error;
    return reply;
  }
  return parseRepairedReply(removeCodeFencesAndEscapes(repaired), roleName) ?? reply;
}

/**
 * Parses a reply after a model has repaired its JSON. Ignores text around the JSON, which is a remark
 * by that model and not a message from the role.
 */
const parseRepairedReply = (response: string, roleName: string): ParsedAiResponse | undefined =>
  parseReplyInValidJson(response, roleName) ??
  buildReplyFromParts(robustParseToArray(response), roleName);
