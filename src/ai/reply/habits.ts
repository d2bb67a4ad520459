import { REPLY_MARKERS } from '@/model/content/removeThinking';

interface Habit {
  /**
   * Examples of replies from a model that plays the role Noa. All of them have the same meaning.
   */
  wrote: string | readonly string[];
  /** The text or the actions that the app reads from each example. */
  meant: string | readonly object[];
  /** Finds the deviation in a reply. */
  pattern: RegExp;
}

const QUOTE = `["“”'‘’]`;
const COMMA = '[,，]';
const COLON = '[:：]';
/** A character of a name or value without quotation marks. */
const LETTER = String.raw`[^\s"“”'‘’,，:：{}[\]]`;
const NAME = String.raw`${QUOTE}\w+${QUOTE}\s*${COLON}`;
const FRAME = '(?:answer|response|reply|messages?|output)';
const FRAME_BEGINS = String.raw`<${FRAME}(?: [^<>]*)?>\s*`;

/** Any text within one sentence. */
const CLAUSE = '[^.!?。！？\n]*';

const find = (...patterns: string[]): RegExp => new RegExp(patterns.join('|'));
/** Creates a sticky pattern, which matches only at the parser's current position. */
const piece = (...patterns: string[]): RegExp => new RegExp(patterns.join('|'), 'y');

const HI = '[{"type":"text","content":"hi"}]';
const HAT = { type: 'tap', suffix: 'hat' };

/**
 * The ways in which models deviate from the requested answer. A test reads all examples, so it
 * shows what breaks when you change a pattern.
 */
export const HABITS = {
  // Text around the answer
  thinkingBegins: {
    wrote: ['hi<think>She is sad, and', 'hi<THINKING>Hm'],
    meant: 'hi',
    pattern: REPLY_MARKERS.thinkingBegins,
  },
  thinkingEnds: {
    wrote: ['She is sad.\n</thinking>\nhi', '<thought>a</thought>h<reasoning>b</reasoning>i'],
    meant: 'hi',
    pattern: REPLY_MARKERS.thinkingEnds,
  },
  aside: {
    wrote: [
      '<|channel|>analysis<|message|>She <3 me <so><|end|><|channel|>final<|message|>hi',
      '<|channel|>final<|message|>hi<|end|><|start|>assistant<|channel|>commentary<|message|>I <3 it.',
      '<|channel|>final<|message|>hi<|end|><|start|>assistant<|channel|>analysis<|message|>I <3 it.',
    ],
    meant: 'hi',
    pattern: REPLY_MARKERS.aside,
  },
  strays: {
    wrote: [
      'hi<|im_end|>\n<|im_start|>user\nho',
      'hi<|start|> user<|message|>ho',
      'hi<｜User｜>ho',
      'hi<|endoftext|>Once upon a time',
      'hi<|im_end|><|im_start|>user',
    ],
    meant: 'hi',
    pattern: REPLY_MARKERS.strays,
  },
  turn: {
    wrote: [
      '<|im_start|>assistant\nhi</s>',
      '<｜begin▁of▁sentence｜>hi<｜end▁of▁sentence｜>',
      'hi<|im_end|><|im_start|> assistant',
      'hi<end_of_turn>\n',
      'hi<|end|><|start|>assistant<|channel|>final',
    ],
    meant: 'hi',
    pattern: REPLY_MARKERS.turn,
  },
  fence: {
    wrote: [
      `Here:\n\`\`\`json\n${HI}\n\`\`\``,
      '```JSON {"reply":"hi"}```',
      '["```js\\nhi\\n```"]',
    ],
    meant: 'hi',
    pattern: /```(?:\w*(?:\n|\\n)|json)?/gi,
  },
  /** An empty answer, or an error page from a server between the app and the model. */
  nothing: {
    wrote: ['[ {} ]', '""', 'null', 'null.', '<html>502</html>', '<!DOCTYPE html>502'],
    meant: [],
    pattern: /^[\s[\]{}"]*$|^(?:null[\s.]*$|<html|<!doctype)/i,
  },

  // JSON that is escaped as if it stood inside another text
  escapedJson: {
    wrote: [
      String.raw`"[\n {\"type\":\"text\",\"content\":\"hi \\\"you\\\"\"}\n]"`,
      String.raw`{\"type\":\"text\",\"content\":\"hi \\\"you\\\"\"}`,
    ],
    meant: 'hi "you"',
    pattern: /^"?[[{](?:\s|\\n|\{)*\\"/,
  },
  doubledQuotes: {
    wrote: [
      '"[{""type"":""text"",""content"":""hi""}]"',
      '{ ""type"":""text"",""content"":""hi""}',
    ],
    meant: 'hi',
    pattern: /^"?[[{][\s{]*""\w/,
  },
  encodedJson: {
    wrote: [
      '[{&quot;type&quot;:&quot;text&quot;,&quot;content&quot;:&quot;It&#39;s me&quot;}]',
      '{ &quot;type&quot;:&quot;text&quot;,&quot;content&quot;:&quot;It&#39;s me&quot;}',
    ],
    meant: "It's me",
    pattern: /^[[{][\s{]*&quot;/,
  },
  wideBrackets: {
    wrote: [
      '［｛＂type＂：＂text＂，＂content＂：＂嗨，你＂｝］',
      '｛＂type＂：＂text＂，＂content＂：＂嗨，你＂｝',
    ],
    meant: '嗨，你',
    pattern: /^[［｛]/,
  },

  // The structure of JSON
  /**
   * JSON, even if it is broken or cut off. It is enclosed in brackets, or contains a field that
   * only replies have.
   */
  form: {
    wrote: [
      'Sure: {"type":"text","content":"hi"} Bye!',
      '{“messages”: “hi”} Bye!',
      '{"reply":"hi"',
      '["hi"]"',
      '{"reply":["hi"], "mood":"sh',
      '{"reply":[{"content":"hi"} ,{"cont',
    ],
    meant: 'hi',
    pattern: find(
      String.raw`^[[{][^]*[\]}]["\s]*$`,
      String.raw`^[[{](?:[^]*[\]}]\s*,\s*["{])?[^\]}]*$`,
      String.raw`(?:${QUOTE}|\{)\s*(?:type|messages)\b`,
    ),
  },
  /** Text around JSON that the role does not say. If in doubt, the text stays. */
  leftover: {
    wrote: [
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
    meant: [HAT],
    pattern: new RegExp(
      [
        String.raw`[<[]/?(?:action|function|json|tool)[^<>[\]]*[>\]]?`,
        // The rest of a broken value.
        String.raw`(?<![^])[\s",\]}]*[,\]}]|"\w+"\s*:.*`,
        // An introduction, such as "Here is my reply:".
        String.raw`(?<=^|[.!?。！？])(?=${CLAUSE}(?:json|assistant|action|sticker|${FRAME}|回[复覆]|[输輸]出))${CLAUSE}[:：=][\s*"']*$`,
        // A line without speech: a heading, punctuation or a list number.
        String.raw`^(?:[~'"]*json|#+ .*|[ "'\x60~*,;()[\]{}#•-]+)$|^\d+[.)] +(?![^])`,
      ].join('|'),
      'gim',
    ),
  },
  /**
   * An action with text, even in broken JSON. Stories never contain one, so such a reply is not a
   * story in plain text.
   */
  action: {
    wrote: 'Sure: [{type: "text", "content":"hi"}]',
    meant: 'hi',
    pattern: find(
      String.raw`^\[?\s*\{\s*${QUOTE}?(?:type|messages)\b`,
      String.raw`\btype${QUOTE}?\s*${COLON}\s*${QUOTE}(?:text|voice_message)\b`,
    ),
  },
  /**
   * The beginning of an object or a list. Does not match brackets in speech, such as "[smiles]".
   */
  opening: {
    wrote: [
      '[smiles] { "type":"text","content":"hi"}',
      '[ "hi"]',
      '[ {type: "text", content: "hi"}]',
      '{type: "text", content: "hi"}',
      '{messages ：["hi"]}',
    ],
    meant: 'hi',
    pattern: new RegExp(
      String.raw`^\[\s*${QUOTE}|\[\s*\{|\{\s*(?:${QUOTE}|(?:type|messages|turns)\s*${COLON})`,
      'g',
    ),
  },
  gap: {
    wrote: [
      '[{"type":"text", /* shy: */ "content":"hi",},,] // done',
      '[// shy "so"\n{"type":"text"，"content":"hi"}',
      '[{"type":"text","content":"hi"}, /* and so',
    ],
    meant: 'hi',
    pattern: piece(String.raw`(?:\s|${COMMA}|\/\/.*|\/\*[^]*?(?:\*\/|$))*`),
  },
  name: {
    wrote: ['[{type: "text", “content”: "hi"}]', '[{ "type":"text","my mood":5,,"content":"hi"}]'],
    meant: 'hi',
    pattern: piece(String.raw`\s*${QUOTE}*(${LETTER}*(?: ${LETTER}+)*)${QUOTE}*`),
  },
  /** The colon before a list may be missing. */
  colon: {
    wrote: '{"messages" [{"type"："text","content" :"hi"}]}',
    meant: 'hi',
    pattern: piece(String.raw`\s*(?:${COLON}|(?=\[))`),
  },
  /**
   * A field name in place of a value. Either the name was written twice, or the text has no name of
   * its own.
   */
  nameAhead: {
    wrote: ['[{"type":"text","content": "content":"hi"}]', '[{"type":"text":"hi"}]'],
    meant: 'hi',
    pattern: piece(String.raw`(?=\s*${NAME})`),
  },
  bareValue: {
    wrote: '[{"type":"change_status","status_content":"out","leave":True,"mood":None}]',
    meant: [{ type: 'change_status', status_content: 'out', leave: true }],
    pattern: piece(`${LETTER}+|${COLON}`),
  },
  objectEnd: {
    wrote: [
      '[{"type":"text","content":"hi", {"type":"tap","suffix":"hat"}]',
      '[{"type":"text","content":"hi"],{"type":"tap","suffix":"hat"}]',
    ],
    meant: [{ type: 'text', content: 'hi' }, HAT],
    pattern: piece(String.raw`\}`, String.raw`(?=[\]{])`, '$'),
  },
  /** A list without a closing bracket ends before the next field of its object. */
  listEnd: {
    wrote: '{"messages":[{"type":"text","content":"hi"},"thoughts":[]}',
    meant: 'hi',
    pattern: piece(String.raw`\]`, `(?=${NAME})`, '$'),
  },

  // Strings in JSON. Models often do not escape quotation marks in a text. A quotation mark ends
  // the string only if one of these patterns follows.
  quotesInField: {
    wrote: [
      '[{"type":"text","content":"Say "hi", [or] "ho"."}]',
      '[{"type":"text","content":"Say "hi", [or] "ho".","情绪":"害羞"}]',
      '[{"type":"text","content":"Say "hi", [or] "ho"." // shy\n}]',
    ],
    meant: 'Say "hi", [or] "ho".',
    pattern: find(
      String.raw`(?:\s|${COMMA}|\{)*(?:${[
        // Speech may contain a closing square bracket, so it counts only if more JSON follows.
        String.raw`\}|\](?=\s*(?:[,}\]]|$))|$`,
        // The next field. Its name may lack quotation marks, or may be cut off.
        String.raw`${QUOTE}{1,2}\w*${QUOTE}{0,2}\s*(?:${COLON}|$)`,
        String.raw`(?<!${QUOTE})\w+${QUOTE}?\s*${COLON}\s*(?:${QUOTE}|[-\d{[]|(?:true|false)\s*[,}]|$)`,
        String.raw`"[^"\n]{1,20}"\s*:\s*["\d]`,
        String.raw`\/[/*]?(?:\s|$)`,
      ].join('|')})`,
    ),
  },
  quotesInList: {
    wrote: ['["Say "hi", now"]', '["Say "hi", now",]'],
    meant: 'Say "hi", now',
    pattern: find(
      String.raw`(?:\s|${COMMA})*(?:[}\]]|$)`,
      // A full-width comma separates items only between curly quotation marks. Otherwise, it
      // belongs to a Chinese sentence.
      String.raw`\s*(?:,\s*${QUOTE}|，\s*[“”‘’]|${COMMA}\s*[{[])`,
      String.raw`\s*\n\s*${QUOTE}`,
    ),
  },
  /** What follows a string without a closing quotation mark. */
  forgottenQuote: {
    wrote: [
      '[{"type":"text","content":"hi}, {"type":"tap","suffix":"hat}]',
      '{"type":"text","content":"hi}\n{"type":"tap","suffix":"hat"}',
      '{"messages":[{"type":"text","content":"hi"},{"type":"tap","suffix":"hat}],"thoughts":[]}',
    ],
    meant: [{ type: 'text', content: 'hi' }, HAT],
    pattern: find(
      String.raw`\}(?:[\s,]*\{\s*"type"|\]\s*,\s*${NAME}|[\s}\]]{0,9}$)`,
      String.raw`${COMMA}\s*${NAME}`,
    ),
  },
  /** An escaped character. Does not match the arms of emoticons, such as "\o/". */
  backslash: {
    wrote: String.raw`[{'type':'text','content':'It\'s \u4F60\n¯\_(ツ)_/¯ ¯\(ツ)/¯ \o/ \open'}]`,
    meant: String.raw`It's 你` + '\n' + String.raw`¯\_(ツ)_/¯ ¯\(ツ)/¯ \o/ open`,
    pattern: /\\(?:u([\da-f]{4})|(?!_?\(|o\/)([^]))/gi,
  },

  // Amounts of money
  /** An amount with thousands separators and without quotation marks. It may have a currency. */
  thousands: {
    wrote: [
      '[{"type":"transfer","amount": NT$52,000},{"type":"transfer","amount":1，234，567}]',
      '[{"type":"transfer","amount": Rp 52.000},{"type":"transfer","amount": Rp1.234.567}]',
    ],
    meant: [
      { type: 'transfer', amount: 52_000 },
      { type: 'transfer', amount: 1_234_567 },
    ],
    pattern: piece(
      String.raw`\s*(?:(?!\d)${LETTER})*\s?[1-9]\d{0,2}(?:(?:${COMMA}\d{3})+(?:\.\d+)?|(?:\.\d{3})+)(?!\d)`,
    ),
  },
  /** Indonesians write fifty thousand as 50.000, which JSON reads as 50. */
  dottedThousands: {
    wrote: `[${['50.000 ', '1.500.000,"note":""', '0.125', '1234.567'].map(
      (amount) => `{"type":"transfer","amount" : ${amount}}`,
    )}]`,
    meant: [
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
    wrote: '[{"type":"transfer","amount":"Rp 1.500.000,50"},{"type":"transfer","amount":"8,50 €"}]',
    meant: [
      { type: 'transfer', amount: 1_500_000.5 },
      { type: 'transfer', amount: 8.5 },
    ],
    pattern: /^\D*(?:[1-9]\d{0,2}(?:\.\d{3})+(?:,\d+)?|\d+,\d\d)\D*$/,
  },
  /** The only number in a text. It may have thousands separators and a currency. */
  amount: {
    wrote: '[{"type":"transfer","amount":"約 1，000元"},{"type":"transfer","amount":"Rs. 520.5"}]',
    meant: [
      { type: 'transfer', amount: 1000 },
      { type: 'transfer', amount: 520.5 },
    ],
    pattern: /^(?:[^\d.-]|[a-z]\.)*(-?(?:[1-9]\d{0,2}(?:,\d{3})+|\d+)(?:\.\d+)?)\D*$/i,
  },

  // Text of messages
  /** Other names for the type "text". */
  talk: {
    wrote:
      '[{"type":"Message","content":"a"},{"type":"reply","content":"b"},{"type":"TEXT","content":"c"}]',
    meant: ['a', 'b', 'c'].map((content) => ({ type: 'text', content })),
    pattern: /^(?:message|reply)$/i,
  },
  /** The whole JSON once more, as the content of a text message. */
  jsonInWords: {
    wrote: [
      String.raw`[{"type":"text","content":"[ {\"type\":\"text\",\"content\":\"hi\"}]"}]`,
      String.raw`[{"type":"text","content":"{\"type\":\"text\",\"content\":\"hi\"}"}]`,
      String.raw`[{"type":"text","content":"{\"messages\":[\"hi\"]}"}]`,
    ],
    meant: 'hi',
    pattern: /^\[?\s*\{[^]*"(?:type|messages)"/,
  },
  entity: {
    wrote: 'It&#39;s &quot;you&quot;&nbsp;&amp;amp; &apos;me&apos; &lt;3 &gt;',
    meant: `It's "you" &amp; 'me' <3 >`,
    pattern: /&(?:#(\d{1,6})|(amp|lt|gt|quot|apos|nbsp));/g,
  },
  escapedLineBreak: {
    wrote: String.raw`8:30 Noa:\nlook in C:\my\new or at \n alone`,
    meant: '8:30 Noa:\nlook in C:\\my\\new or at \\n alone',
    pattern: /(\b[A-Z]:\\\S*|\s\\n\s)|\\n/g,
  },
  heading: { wrote: ['## hi #1', '###### hi #1'], meant: 'hi #1', pattern: /^#+ +/gm },
  link: {
    wrote: 'hi [you](https://a.b) [me](http://c.d) [x](y)',
    meant: 'hi you (https://a.b) me (http://c.d) [x](y)',
    pattern: /\[([^[\]]+)\]\((https?:[^\s()]+)\)/g,
  },
  lineBreak: {
    wrote: 'hi<br/>you<BR>all<br />now',
    meant: 'hi\nyou\nall\nnow',
    pattern: /<br ?\/?>/gi,
  },
  /** XML tags around the reply. Other tags stay, since the role may be showing code. */
  frame: {
    wrote: [
      '<answer>hi\nyou <3</answer>',
      '<message>hi</message><message>you <3</message>',
      '<reply lang="en">hi\nyou <3</reply>',
      '<messages>\n<message>hi</message>\n<message>you <3</message>\n</messages>',
      '<output>hi\nyou <3',
    ],
    meant: 'hi\nyou <3',
    pattern: new RegExp(
      String.raw`^\s*(?:${FRAME_BEGINS})+|</${FRAME}>(?:\s*(?:</${FRAME}>|${FRAME_BEGINS}))*`,
      'g',
    ),
  },
  speaker: {
    wrote: ['**Noa:** hi\nNoa：ho', 'Noa: hi\n**Noa** : ho', '- Noa: hi\n- Noa: ho'],
    meant: 'hi\nho',
    // Does not match times such as "8:30", since a role's name may be a number.
    pattern: /^(?:- )?\**([^:：*\n]+)\** ?(?!(?<=\d):\d)[:：]\**\s*/gm,
  },
  /**
   * A line that the model has copied from the history in its prompt, such as the description of a
   * red packet. Other text in brackets stays.
   */
  echo: {
    wrote:
      '(对方看起来不太开心…)\n(你看起来很累)\n(对方拍了拍你)\n[当前时间：2026-01-05 08:00:00]\n[系统指令：开始。]',
    meant: '(对方看起来不太开心…)\n(你看起来很累)',
    pattern: new RegExp(
      `^ *(${[
        String.raw`\[(?:貼圖|当前时间|系统指令)：[^\]]*\]`,
        String.raw`\(你(?:拍了拍对方|发送了一|发送的红包|撤回了刚刚|向对方发起|(?:接收|退还)了对方).*\)`,
        String.raw`\(对方(?:(?:发送|发起|撤回)了一|向你发起|拍了拍你|(?:领取|接收|退还)了你).*\)`,
      ].join('|')}) *$`,
      'm',
    ),
  },
  echoedSticker: {
    wrote: '[貼圖：晚安]',
    meant: [{ type: 'sticker', id: '', name: '晚安' }],
    pattern: /貼圖：(.+)\]/,
  },
  echoedTap: {
    wrote: '(你拍了拍对方的頭)',
    meant: [{ type: 'tap', suffix: '的頭' }],
    pattern: /你拍了拍对方(.*)\)/,
  },
} satisfies Record<string, Habit>;
