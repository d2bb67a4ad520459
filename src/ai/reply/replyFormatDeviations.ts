import { LLM_CONTROL_TOKEN_PATTERNS } from '@/model/content/removeThinking';

interface RepairableReplyFormatError {
  /**
   * Replies with this format error, written as the role Noa. The app must read the same content
   * from each of them.
   */
  examples: string | readonly string[];
  /** How the app must interpret each of the `examples`: as a text or as a list of actions. */
  expected: string | readonly object[];
  pattern: RegExp;
}

const QUOTE_PATTERN = `["“”'‘’]`;
const COMMA_PATTERN = '[,，]';
const COLON_PATTERN = '[:：]';
/**
 * Matches one character of a word that the model has written without quotation marks, such as
 * `text` in `{type: text}`.
 */
const UNQUOTED_CHARACTER_PATTERN = String.raw`[^\s"“”'‘’,，:：{}[\]]`;
const FIELD_NAME_PATTERN = String.raw`${QUOTE_PATTERN}\w+${QUOTE_PATTERN}\s*${COLON_PATTERN}`;
const SURROUNDING_TAG_PATTERN = '(?:answer|response|reply|messages?|output)';
const SURROUNDING_TAG_START_PATTERN = String.raw`<${SURROUNDING_TAG_PATTERN}(?: [^<>]*)?>\s*`;

/** Matches any text within one sentence and one line, such as an introduction. */
const CLAUSE_PATTERN = '[^.!?。！？\n]*';

const createPattern = (...patterns: string[]): RegExp => new RegExp(patterns.join('|'));
/** Creates a sticky pattern, which matches only at the parser's current position. */
const createStickyPattern = (...patterns: string[]): RegExp => new RegExp(patterns.join('|'), 'y');

const EXAMPLE_REPLY_JSON = '[{"type":"text","content":"hi"}]';
const EXAMPLE_NUDGE_ACTION = { type: 'tap', suffix: 'hat' };

/**
 * Mistakes that models make in the format of their replies. Each entry has a pattern for the
 * parser, and example replies for the tests.
 */
export const REPAIRABLE_REPLY_FORMAT_ERRORS = {
  // The entries below are about text that is not part of the reply, such as the model's thinking.
  thinkingBegins: {
    examples: ['hi<think>She is sad, and', 'hi<THINKING>Hm'],
    expected: 'hi',
    pattern: LLM_CONTROL_TOKEN_PATTERNS.thinkingBegins,
  },
  thinkingEnds: {
    examples: ['She is sad.\n</thinking>\nhi', '<thought>a</thought>h<reasoning>b</reasoning>i'],
    expected: 'hi',
    pattern: LLM_CONTROL_TOKEN_PATTERNS.thinkingEnds,
  },
  messageToItself: {
    examples: [
      '<|channel|>analysis<|message|>She <3 me <so><|end|><|channel|>final<|message|>hi',
      '<|channel|>final<|message|>hi<|end|><|start|>assistant<|channel|>commentary<|message|>I <3 it.',
      '<|channel|>final<|message|>hi<|end|><|start|>assistant<|channel|>analysis<|message|>I <3 it.',
    ],
    expected: 'hi',
    pattern: LLM_CONTROL_TOKEN_PATTERNS.messageToItself,
  },
  textAfterReply: {
    examples: [
      'hi<|im_end|>\n<|im_start|>user\nho',
      'hi<|start|> user<|message|>ho',
      'hi<｜User｜>ho',
      'hi<|endoftext|>Once upon a time',
      'hi<|im_end|><|im_start|>user',
    ],
    expected: 'hi',
    pattern: LLM_CONTROL_TOKEN_PATTERNS.textAfterReply,
  },
  turn: {
    examples: [
      '<|im_start|>assistant\nhi</s>',
      '<｜begin▁of▁sentence｜>hi<｜end▁of▁sentence｜>',
      'hi<|im_end|><|im_start|> assistant',
      'hi<end_of_turn>\n',
      'hi<|end|><|start|>assistant<|channel|>final',
    ],
    expected: 'hi',
    pattern: LLM_CONTROL_TOKEN_PATTERNS.turn,
  },
  codeFence: {
    examples: [
      `Here:\n\`\`\`json\n${EXAMPLE_REPLY_JSON}\n\`\`\``,
      '```JSON {"reply":"hi"}```',
      '["```js\\nhi\\n```"]',
    ],
    expected: 'hi',
    pattern: /```(?:\w*(?:\n|\\n)|json)?/gi,
  },
  /** An empty response, or an error page from a server between the app and the model. */
  emptyAnswer: {
    examples: ['[ {} ]', '""', 'null', 'null.', '<html>502</html>', '<!DOCTYPE html>502'],
    expected: [],
    pattern: /^[\s[\]{}"]*$|^(?:null[\s.]*$|<html|<!doctype)/i,
  },

  // The entries below are about JSON with escaped or full-width punctuation, such as `\"` or `｛`.
  escapedJson: {
    examples: [
      String.raw`"[\n {\"type\":\"text\",\"content\":\"hi \\\"you\\\"\"}\n]"`,
      String.raw`{\"type\":\"text\",\"content\":\"hi \\\"you\\\"\"}`,
    ],
    expected: 'hi "you"',
    pattern: /^"?[[{](?:\s|\\n|\{)*\\"/,
  },
  doubledQuotes: {
    examples: [
      '"[{""type"":""text"",""content"":""hi""}]"',
      '{ ""type"":""text"",""content"":""hi""}',
    ],
    expected: 'hi',
    pattern: /^"?[[{][\s{]*""\w/,
  },
  htmlEncodedJson: {
    examples: [
      '[{&quot;type&quot;:&quot;text&quot;,&quot;content&quot;:&quot;It&#39;s me&quot;}]',
      '{ &quot;type&quot;:&quot;text&quot;,&quot;content&quot;:&quot;It&#39;s me&quot;}',
    ],
    expected: "It's me",
    pattern: /^[[{][\s{]*&quot;/,
  },
  fullWidthBrackets: {
    examples: [
      '［｛＂type＂：＂text＂，＂content＂：＂嗨，你＂｝］',
      '｛＂type＂：＂text＂，＂content＂：＂嗨，你＂｝',
    ],
    expected: '嗨，你',
    pattern: /^[［｛]/,
  },

  // The entries below are about the structure of the JSON.
  /** Matches replies that look like JSON, even if the JSON is broken or incomplete. */
  possibleJson: {
    examples: [
      'Sure: {"type":"text","content":"hi"} Bye!',
      '{“messages”: “hi”} Bye!',
      '{"reply":"hi"',
      '["hi"]"',
      '{"reply":["hi"], "mood":"sh',
      '{"reply":[{"content":"hi"} ,{"cont',
    ],
    expected: 'hi',
    pattern: createPattern(
      String.raw`^[[{][^]*[\]}]["\s]*$`,
      String.raw`^[[{](?:[^]*[\]}]\s*,\s*["{])?[^\]}]*$`,
      String.raw`(?:${QUOTE_PATTERN}|\{)\s*(?:type|messages)\b`,
    ),
  },
  /** Closing brackets after the JSON, which remain if the parser has ended too early. */
  bracketsAfterJson: {
    examples: ['{"type":"tap","suffix":"hat"}"', '{"type":"tap","suffix":"hat"}, "mood":"shy"}'],
    expected: [EXAMPLE_NUDGE_ACTION],
    pattern: /^[\s",\]}]*[,\]}]/,
  },
  /**
   * Text around the JSON that is not part of the role's message, such as "Here is my reply:".
   * Unknown texts are kept, because they may be part of the message.
   */
  textAroundJson: {
    examples: [
      '<tool_call>{"type":"tap","suffix":"hat"}</tool_call>',
      'Here is my reply: {"type":"tap","suffix":"hat"}',
      '**回覆**：\n{"type":"tap","suffix":"hat"}',
      'json\n{"type":"tap","suffix":"hat"}',
      '{"type":"tap","suffix":"hat"}"',
      '{"type":"tap","suffix":"hat"}, "mood":"shy"}',
      'Noa:\n- {"type":"tap","suffix":"hat"}\n---',
      '1. {"type":"tap","suffix":"hat"};',
      '~~~json\n{"type":"tap","suffix":"hat"}\n~~~',
      '## JSON\n**Action:** {"type":"tap","suffix":"hat"}',
      '[TOOL_CALLS][{"type":"tap","suffix":"hat"}]',
    ],
    expected: [EXAMPLE_NUDGE_ACTION],
    pattern: new RegExp(
      [
        String.raw`[<[]/?(?:action|function|json|tool)[^<>[\]]*[>\]]?`,
        // Matches a single field, which remains of broken JSON, such as `"mood":"shy"`.
        String.raw`"\w+"\s*:.*`,
        // Matches an introduction before the JSON, such as "Here is my reply:". Captures the end of
        // the previous sentence, which must be kept.
        String.raw`(^|[.!?。！？])(?=${CLAUSE_PATTERN}(?:json|assistant|action|sticker|${SURROUNDING_TAG_PATTERN}|回[复覆]|[输輸]出))${CLAUSE_PATTERN}[:：=][\s*"']*$`,
        // Matches a line that is not part of the role's message: a heading, the word "json", only
        // punctuation, or only a list number.
        String.raw`^(?:[~'"]*json|#+ .*|[ "'\x60~*,;()[\]{}#•-]+)$|^\d+[.)] +(?![^])`,
      ].join('|'),
      'gim',
    ),
  },
  /**
   * Detects a text message in JSON, even if the JSON is broken. Must never match replies in story
   * mode, which are plain text.
   */
  actionWithText: {
    examples: 'Sure: [{type: "text", "content":"hi"}]',
    expected: 'hi',
    pattern: createPattern(
      String.raw`^\[?\s*\{\s*${QUOTE_PATTERN}?(?:type|messages)\b`,
      String.raw`\btype${QUOTE_PATTERN}?\s*${COLON_PATTERN}\s*${QUOTE_PATTERN}(?:text|voice_message)\b`,
    ),
  },
  /** Matches the start of a JSON object or list, but not text in brackets, such as "[smiles]". */
  jsonStart: {
    examples: [
      '[smiles] { "type":"text","content":"hi"}',
      '[ "hi"]',
      '[ {type: "text", content: "hi"}]',
      '{type: "text", content: "hi"}',
      '{messages ：["hi"]}',
    ],
    expected: 'hi',
    pattern: new RegExp(
      String.raw`^\[\s*${QUOTE_PATTERN}|\[\s*\{|\{\s*(?:${QUOTE_PATTERN}|(?:type|messages|turns)\s*${COLON_PATTERN})`,
      'g',
    ),
  },
  separators: {
    examples: [
      '[{"type":"text", /* shy: */ "content":"hi",},,] // done',
      '[// shy "so"\n{"type":"text"，"content":"hi"}',
      '[{"type":"text","content":"hi"}, /* and so',
    ],
    expected: 'hi',
    pattern: createStickyPattern(String.raw`(?:\s|${COMMA_PATTERN}|\/\/.*|\/\*[^]*?(?:\*\/|$))*`),
  },
  fieldName: {
    examples: [
      '[{type: "text", “content”: "hi"}]',
      '[{ "type":"text","my mood":5,,"content":"hi"}]',
    ],
    expected: 'hi',
    pattern: createStickyPattern(
      String.raw`\s*${QUOTE_PATTERN}*(${UNQUOTED_CHARACTER_PATTERN}*(?: ${UNQUOTED_CHARACTER_PATTERN}+)*)${QUOTE_PATTERN}*`,
    ),
  },
  /** A full-width colon, a space before a colon, or a missing colon before a list. */
  colon: {
    examples: '{"messages" [{"type"："text","content" :"hi"}]}',
    expected: 'hi',
    pattern: createStickyPattern(String.raw`\s*(?:${COLON_PATTERN}|(?=\[))`),
  },
  /**
   * A field name where a value is expected. The model has either written a name twice, or left out
   * the name "content" before the text.
   */
  misplacedFieldName: {
    examples: ['[{"type":"text","content": "content":"hi"}]', '[{"type":"text":"hi"}]'],
    expected: 'hi',
    pattern: createStickyPattern(String.raw`(?=\s*${FIELD_NAME_PATTERN})`),
  },
  unquotedValue: {
    examples: '[{"type":"change_status","status_content":"out","leave":True,"mood":None}]',
    expected: [{ type: 'change_status', status_content: 'out', leave: true }],
    pattern: createStickyPattern(`${UNQUOTED_CHARACTER_PATTERN}+|${COLON_PATTERN}`),
  },
  objectEnd: {
    examples: [
      '[{"type":"text","content":"hi", {"type":"tap","suffix":"hat"}]',
      '[{"type":"text","content":"hi"],{"type":"tap","suffix":"hat"}]',
    ],
    expected: [{ type: 'text', content: 'hi' }, EXAMPLE_NUDGE_ACTION],
    pattern: createStickyPattern(String.raw`\}`, String.raw`(?=[\]{])`, '$'),
  },
  /** The end of a list. If the closing bracket is missing, the list ends before the next field. */
  listEnd: {
    examples: '{"messages":[{"type":"text","content":"hi"},"thoughts":[]}',
    expected: 'hi',
    pattern: createStickyPattern(String.raw`\]`, `(?=${FIELD_NAME_PATTERN})`, '$'),
  },

  // Models often do not escape quotation marks inside a text. So a quotation mark ends the text
  // only if one of the next two patterns matches the characters after the mark.
  fieldStringEnd: {
    examples: [
      '[{"type":"text","content":"Say "hi", [or] "ho"."}]',
      '[{"type":"text","content":"Say "hi", [or] "ho".","情绪":"害羞"}]',
      '[{"type":"text","content":"Say "hi", [or] "ho"." // shy\n}]',
    ],
    expected: 'Say "hi", [or] "ho".',
    pattern: createPattern(
      String.raw`(?:\s|${COMMA_PATTERN}|\{)*(?:${[
        // Models may write "]" within a text, so "]" only ends the string if more JSON or nothing
        // follows.
        String.raw`\}|\](?=\s*(?:[,}\]]|$))|$`,
        // The string ends where the next field begins. The name of this field may lack quotation
        // marks, or may be cut off.
        String.raw`${QUOTE_PATTERN}{1,2}\w*${QUOTE_PATTERN}{0,2}\s*(?:${COLON_PATTERN}|$)`,
        String.raw`"[^"\n]{1,20}"\s*:\s*["\d]`,
        String.raw`\/[/*]?(?:\s|$)`,
      ].join('|')})`,
      // The next field's name has no opening quotation mark. Something must separate it from the
      // string, or else the quotation mark and the name belong to the string.
      String.raw`(?:\s|${COMMA_PATTERN}|\{)+\w+${QUOTE_PATTERN}?\s*${COLON_PATTERN}\s*(?:${QUOTE_PATTERN}|[-\d{[]|(?:true|false)\s*[,}]|$)`,
    ),
  },
  itemStringEnd: {
    examples: ['["Say "hi", now"]', '["Say "hi", now",]'],
    expected: 'Say "hi", now',
    pattern: createPattern(
      String.raw`(?:\s|${COMMA_PATTERN})*(?:[}\]]|$)`,
      // A full-width comma separates items only between curly quotation marks. In other places, the
      // comma belongs to a Chinese sentence.
      String.raw`\s*(?:,\s*${QUOTE_PATTERN}|，\s*[“”‘’]|${COMMA_PATTERN}\s*[{[])`,
      String.raw`\s*\n\s*${QUOTE_PATTERN}`,
    ),
  },
  /**
   * Finds the end of a text whose closing quotation mark is missing, by matching the JSON that
   * follows the text.
   */
  unclosedStringEnd: {
    examples: [
      '[{"type":"text","content":"hi}, {"type":"tap","suffix":"hat}]',
      '{"type":"text","content":"hi}\n{"type":"tap","suffix":"hat"}',
      '{"messages":[{"type":"text","content":"hi"},{"type":"tap","suffix":"hat}],"thoughts":[]}',
    ],
    expected: [{ type: 'text', content: 'hi' }, EXAMPLE_NUDGE_ACTION],
    pattern: createPattern(
      String.raw`\}(?:[\s,]*\{\s*"type"|\]\s*,\s*${FIELD_NAME_PATTERN}|[\s}\]]{0,9}$)`,
      String.raw`${COMMA_PATTERN}\s*${FIELD_NAME_PATTERN}`,
    ),
  },
  /**
   * An escaped character, such as "\'". The backslashes of emoticons, such as "\o/", stay
   * unchanged.
   */
  escapedCharacter: {
    examples: String.raw`[{'type':'text','content':'It\'s \u4F60\n¯\_(ツ)_/¯ ¯\(ツ)/¯ \o/ \open'}]`,
    expected: String.raw`It's 你` + '\n' + String.raw`¯\_(ツ)_/¯ ¯\(ツ)/¯ \o/ open`,
    pattern: /\\(?:u([\da-f]{4})|(?!_?\(|o\/)([^]))/gi,
  },

  // The entries below are about amounts of money.
  /** An amount with thousands separators and without quotation marks. It may have a currency. */
  unquotedAmount: {
    examples: [
      '[{"type":"transfer","amount": NT$52,000},{"type":"transfer","amount":1，234，567}]',
      '[{"type":"transfer","amount": Rp 52.000},{"type":"transfer","amount": Rp1.234.567}]',
    ],
    expected: [
      { type: 'transfer', amount: 52_000 },
      { type: 'transfer', amount: 1_234_567 },
    ],
    pattern: createStickyPattern(
      String.raw`\s*(?:(?!\d)${UNQUOTED_CHARACTER_PATTERN})*\s?[1-9]\d{0,2}(?:(?:${COMMA_PATTERN}\d{3})+(?:\.\d+)?|(?:\.\d{3})+)(?!\d)`,
    ),
  },
  /** Indonesians write fifty thousand as 50.000, which JSON reads as 50. */
  dottedNumber: {
    examples: `[${['50.000 ', '1.500.000,"note":""', '0.125', '1234.567'].map(
      (amount) => `{"type":"transfer","amount" : ${amount}}`,
    )}]`,
    expected: [
      { type: 'transfer', amount: 50_000 },
      { type: 'transfer', amount: 1_500_000, note: '' },
      { type: 'transfer', amount: 0.125 },
      { type: 'transfer', amount: 1234.567 },
    ],
    pattern: /("amount"\s*:\s*)([1-9]\d{0,2}(?:\.\d{3})+)(?=\s*[,}])/g,
  },
  /**
   * An amount such as "Rp 1.500.000,50", as it is written in Indonesia and much of Europe. Three
   * digits after a dot are thousands, since amounts have no more than two decimals.
   */
  dottedAmount: {
    examples:
      '[{"type":"transfer","amount":"Rp 1.500.000,50"},{"type":"transfer","amount":"8,50 €"}]',
    expected: [
      { type: 'transfer', amount: 1_500_000.5 },
      { type: 'transfer', amount: 8.5 },
    ],
    pattern: /^\D*(?:[1-9]\d{0,2}(?:\.\d{3})+(?:,\d+)?|\d+,\d\d)\D*$/,
  },
  /**
   * A number that was written as a string, such as "Rs. 520.5". The string contains no other
   * number. Also used for numbers that are not amounts, such as scores.
   */
  amount: {
    examples:
      '[{"type":"transfer","amount":"約 1，000元"},{"type":"transfer","amount":"Rs. 520.5"}]',
    expected: [
      { type: 'transfer', amount: 1000 },
      { type: 'transfer', amount: 520.5 },
    ],
    pattern: /^(?:[^\d.-]|[a-z]\.)*(-?(?:[1-9]\d{0,2}(?:,\d{3})+|\d+)(?:\.\d+)?)\D*$/i,
  },

  // All deviations from here on concern text messages.
  /** Other names for the type "text". */
  textTypeAlias: {
    examples:
      '[{"type":"Message","content":"a"},{"type":"reply","content":"b"},{"type":"TEXT","content":"c"}]',
    expected: ['a', 'b', 'c'].map((content) => ({ type: 'text', content })),
    pattern: /^(?:message|reply)$/i,
  },
  /** A text message whose content is a complete reply in JSON. */
  nestedJson: {
    examples: [
      String.raw`[{"type":"text","content":"[ {\"type\":\"text\",\"content\":\"hi\"}]"}]`,
      String.raw`[{"type":"text","content":"{\"type\":\"text\",\"content\":\"hi\"}"}]`,
      String.raw`[{"type":"text","content":"{\"messages\":[\"hi\"]}"}]`,
    ],
    expected: 'hi',
    pattern: /^\[?\s*\{[^]*"(?:type|messages)"/,
  },
  htmlEntity: {
    examples: 'It&#39;s &quot;you&quot;&nbsp;&amp;amp; &apos;me&apos; &lt;3 &gt;',
    expected: `It's "you" &amp; 'me' <3 >`,
    pattern: /&(?:#(\d{1,6})|(amp|lt|gt|quot|apos|nbsp));/g,
  },
  escapedLineBreak: {
    examples: String.raw`8:30 Noa:\nlook in C:\my\new or at \n alone`,
    expected: '8:30 Noa:\nlook in C:\\my\\new or at \\n alone',
    pattern: /(\b[A-Z]:\\\S*|\s\\n\s)|\\n/g,
  },
  heading: { examples: ['## hi #1', '###### hi #1'], expected: 'hi #1', pattern: /^#+ +/gm },
  link: {
    examples: 'hi [you](https://a.b) [me](http://c.d) [x](y)',
    expected: 'hi you (https://a.b) me (http://c.d) [x](y)',
    pattern: /\[([^[\]]+)\]\((https?:[^\s()]+)\)/g,
  },
  lineBreak: {
    examples: 'hi<br/>you<BR>all<br />now',
    expected: 'hi\nyou\nall\nnow',
    pattern: /<br ?\/?>/gi,
  },
  /** XML tags around the reply. Other tags stay, since the role may be showing code. */
  surroundingTags: {
    examples: [
      '<answer>hi\nyou <3</answer>',
      '<message>hi</message><message>you <3</message>',
      '<reply lang="en">hi\nyou <3</reply>',
      '<messages>\n<message>hi</message>\n<message>you <3</message>\n</messages>',
      '<output>hi\nyou <3',
    ],
    expected: 'hi\nyou <3',
    pattern: new RegExp(
      String.raw`^\s*(?:${SURROUNDING_TAG_START_PATTERN})+|</${SURROUNDING_TAG_PATTERN}>(?:\s*(?:</${SURROUNDING_TAG_PATTERN}>|${SURROUNDING_TAG_START_PATTERN}))*`,
      'g',
    ),
  },
  speakerName: {
    examples: ['**Noa:** hi\nNoa：ho', 'Noa: hi\n**Noa** : ho', '- Noa: hi\n- Noa: ho'],
    expected: 'hi\nho',
    // Do not read a time such as "8:30" as a message from a role with the name "8".
    pattern: /^(?!(?:- )?\**[^:：*\n]*\d:\d)(?:- )?\**([^:：*\n]+)\** ?[:：]\**\s*/gm,
  },
  /**
   * A line that the model has copied from its prompt, such as "(对方拍了拍你)" ("the user nudged
   * you"). Other text in brackets, such as "(你看起来很累)" ("you look tired"), belongs to the
   * reply.
   */
  copiedPromptLine: {
    examples:
      '(对方看起来不太开心…)\n(你看起来很累)\n(对方拍了拍你)\n[当前时间：2026-01-05 08:00:00]\n[系统指令：开始。]',
    expected: '(对方看起来不太开心…)\n(你看起来很累)',
    pattern: new RegExp(
      `^ *(${[
        String.raw`\[(?:貼圖|当前时间|系统指令)：[^\]]*\]`,
        String.raw`\(你(?:拍了拍对方|发送了一|发送的红包|撤回了刚刚|向对方发起|(?:接收|退还)了对方).*\)`,
        String.raw`\(对方(?:(?:发送|发起|撤回)了一|向你发起|拍了拍你|(?:领取|接收|退还)了你).*\)`,
      ].join('|')}) *$`,
      'm',
    ),
  },
  copiedSticker: {
    examples: '[貼圖：晚安]',
    expected: [{ type: 'sticker', id: '', name: '晚安' }],
    pattern: /貼圖：(.+)\]/,
  },
  copiedNudge: {
    examples: '(你拍了拍对方的頭)',
    expected: [{ type: 'tap', suffix: '的頭' }],
    pattern: /你拍了拍对方(.*)\)/,
  },
} satisfies Record<string, RepairableReplyFormatError>;
