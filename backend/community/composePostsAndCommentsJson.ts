/*
 * Answers a writing request from prepared texts and returns JSON. The parsed brief goes to
 * `composePosts` for posts and to `composeComments` for comments; both work with author ids, and
 * `toWrittenLine` turns these into names and fills in "{name}" at the end.
 */
import type { GeneratedPostsAndComments, PostOrCommentWritingTask } from './communityBrief';
import { composePosts } from './composePosts';
import { communityTexts, fictionalUserIds } from './texts';
import type { PostOrComment } from './texts';
import { getFictionalUserNames } from './neighbours';

/**
 * Draws one random key per item and sorts by it, so the comparisons stay consistent during the
 * sort. The input array is left as it was.
 */
function shuffle<T>(items: readonly T[]): T[] {
  return items
    .map((item) => ({ item, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item);
}

/** Chooses prepared comments that the post does not have yet. */
function composeComments({
  language,
  before,
  role,
  comments,
}: PostOrCommentWritingTask): PostOrComment[] {
  if (!comments) return [];
  const names = getFictionalUserNames(language, role.name);
  const { generalComments } = communityTexts[language];
  // When all short comments have been used, combine two of them into a new comment.
  const space = /[\u3040-\u9fff]/.test(generalComments[0] ?? '') ? '' : ' ';
  // Order matters in a pair, so three comments give six pairs.
  const pairs = generalComments.flatMap((first) =>
    generalComments.filter((second) => second !== first).map((second) => first + space + second),
  );
  // Shuffles the two groups separately, so that single comments run out before pairs are used.
  // With three comments, two of them in `before` and a count of 3, the result is the third comment
  // and then two pairs.
  const unusedTexts = [generalComments, pairs].flatMap((texts) =>
    shuffle(texts.filter((text) => !before.includes(text))),
  );
  // `comments.author` is a name and not an id, so the ids are compared through `names`. This keeps
  // the post's author from commenting on their own post.
  const commenters = shuffle(fictionalUserIds.filter((id) => names[id] !== comments.author));
  return unusedTexts
    .slice(0, comments.count)
    .map((text, index) => ({ author: commenters[index % commenters.length] ?? 'june', text }));
}

/** Writes posts or comments without a model, from prepared texts. */
export function composePostsAndCommentsJson(request: string): string {
  const brief = JSON.parse(request) as PostOrCommentWritingTask;
  const { language, role } = brief;
  const names = getFictionalUserNames(language, role.name);
  const toWrittenLine = ({ author, text }: PostOrComment) => ({
    author: author === 'role' ? role.name : names[author],
    text: text.replaceAll('{name}', () => role.name),
  });

  // The role's own post comes first.
  const [first, ...rest] = composePosts(brief);
  const written: GeneratedPostsAndComments = {
    comments: composeComments(brief).map(toWrittenLine),
    posts: (first ? [first, ...shuffle(rest)] : []).map((thread) => ({
      ...toWrittenLine(thread),
      comments: thread.comments.map(toWrittenLine),
    })),
  };
  return JSON.stringify(written);
}
