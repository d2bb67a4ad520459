import { z } from 'zod';
import type { AiTextJob } from '../ai/chatJob';
import type { Locale } from '../http/texts';

interface PostCounts {
  byRole: number;
  byOthers: number;
}

/**
 * Describes the posts or comments that the model should write. The model must use the names in this
 * brief for the authors.
 */
export interface PostOrCommentWritingTask {
  language: Locale;
  role: { id: string; name: string; about: string };
  others: string[];
  /**
   * How many posts to write, by the role and by others. `before` is how many posts already exist.
   */
  posts?: PostCounts & { before: PostCounts };
  /** The post that needs comments, and how many comments to write. Set instead of `posts`. */
  comments?: { count: number; author: string; text: string };
  /**
   * Existing texts that the new texts must not repeat, newest first: the community's posts or, if
   * `comments` is set, the comments on the post.
   */
  before: string[];
}

const generatedPostOrCommentSchema = z.object({
  author: z.string(),
  text: z.string().trim().min(1).max(2000),
});

/**
 * Creates a schema for a list that an AI model has written. Drops invalid items instead of
 * rejecting the whole list.
 */
const createListSchemaDroppingInvalidItems = <Line>(shape: z.ZodType<Line>) =>
  z
    .array(z.unknown())
    .catch([])
    .transform((lines) => lines.flatMap((line) => shape.safeParse(line).data ?? []));

const commentsSchema = createListSchemaDroppingInvalidItems(generatedPostOrCommentSchema);
const generatedPostsAndCommentsSchema = z.object({
  posts: createListSchemaDroppingInvalidItems(
    generatedPostOrCommentSchema.extend({ comments: commentsSchema }),
  ),
  comments: commentsSchema,
});

export type GeneratedPostsAndComments = z.infer<typeof generatedPostsAndCommentsSchema>;

const languageNames: Record<Locale, string> = {
  en: 'English',
  'zh-TW': 'Traditional Chinese as spoken in Taiwan',
  id: 'Indonesian',
  ja: 'Japanese',
  ko: 'Korean',
};

const buildInstructions = (
  brief: PostOrCommentWritingTask,
) => `You write for a small online community around one person.
The next message is a JSON object: "role" is that person, "others" are the neighbours who post too.
Write in ${languageNames[brief.language]}, warmly and with humour, as people do who know each other. Posts have one to three sentences, comments one. Nobody repeats what stands in "before".
${
  brief.posts
    ? `Write ${brief.posts.byRole} posts by the role and ${brief.posts.byOthers} by others, each with 3 to 5 comments by others and sometimes by the role. One post by others mentions the role as "@" and its name.
Answer only with JSON: {"posts":[{"author":"…","text":"…","comments":[{"author":"…","text":"…"}]}]}`
    : `Write ${brief.comments?.count} more comments on the post in "comments".
Answer only with JSON: {"comments":[{"author":"…","text":"…"}]}`
}
Every "author" is the name of the role or one of "others", letter for letter.`;

export const createCommunityContentJob = (brief: PostOrCommentWritingTask): AiTextJob => ({
  type: 'community',
  messages: [
    { role: 'system', content: buildInstructions(brief) },
    { role: 'user', content: JSON.stringify(brief) },
  ],
});

/** Parses the model's output. Returns undefined if it does not have the requested format. */
export function parseGeneratedPostsAndComments(
  completion: string,
): GeneratedPostsAndComments | undefined {
  try {
    // Parse only the JSON, because some models add a sentence before or after it.
    const json = completion.slice(completion.indexOf('{'), completion.lastIndexOf('}') + 1);
    return generatedPostsAndCommentsSchema.parse(JSON.parse(json));
  } catch {
    return undefined;
  }
}
