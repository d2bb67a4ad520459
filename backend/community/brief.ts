import { z } from 'zod';
import type { ChatJob } from '../ai/chatJob';
import type { Locale } from '../http/texts';

interface Counts {
  byRole: number;
  byOthers: number;
}

/** What is to be written. Posts and comments name their authors as the brief does. */
export interface Brief {
  language: Locale;
  role: { id: string; name: string; about: string };
  others: string[];
  /** How many new posts there are to be, and how many have been written before. */
  posts?: Counts & { before: Counts };
  /** Instead of posts, so many more comments on this one. */
  comments?: { count: number; author: string; text: string };
  /** What has been written already, the newest first. */
  before: string[];
}

const lineShape = z.object({ author: z.string(), text: z.string().trim().min(1).max(2000) });

/** A model may spoil a line. The others are worth reading all the same. */
const linesOf = <Line>(shape: z.ZodType<Line>) =>
  z
    .array(z.unknown())
    .catch([])
    .transform((lines) => lines.flatMap((line) => shape.safeParse(line).data ?? []));

const commentsShape = linesOf(lineShape);
const answerShape = z.object({
  posts: linesOf(lineShape.extend({ comments: commentsShape })),
  comments: commentsShape,
});

export type Written = z.infer<typeof answerShape>;

const languages: Record<Locale, string> = {
  en: 'English',
  'zh-TW': 'Traditional Chinese as spoken in Taiwan',
  id: 'Indonesian',
  ja: 'Japanese',
  ko: 'Korean',
};

const instructions = (brief: Brief) => `You write for a small online community around one person.
The next message is a JSON object: "role" is that person, "others" are the neighbours who post too.
Write in ${languages[brief.language]}, warmly and with humour, as people do who know each other. Posts have one to three sentences, comments one. Nobody repeats what stands in "before".
${
  brief.posts
    ? `Write ${brief.posts.byRole} posts by the role and ${brief.posts.byOthers} by others, each with 3 to 5 comments by others and sometimes by the role. One post by others mentions the role as "@" and its name.
Answer only with JSON: {"posts":[{"author":"…","text":"…","comments":[{"author":"…","text":"…"}]}]}`
    : `Write ${brief.comments?.count} more comments on the post in "comments".
Answer only with JSON: {"comments":[{"author":"…","text":"…"}]}`
}
Every "author" is the name of the role or one of "others", letter for letter.`;

export const toJob = (brief: Brief): ChatJob => ({
  type: 'community',
  messages: [
    { role: 'system', content: instructions(brief) },
    { role: 'user', content: JSON.stringify(brief) },
  ],
});

/** What was written, or nothing when it is not what the brief asks for. */
export function readAnswer(completion: string): Written | undefined {
  try {
    // Some models cannot do without a sentence around it.
    const json = completion.slice(completion.indexOf('{'), completion.lastIndexOf('}') + 1);
    return answerShape.parse(JSON.parse(json));
  } catch {
    return undefined;
  }
}
