/** Ids of invented characters who post and comment in every role's community. */
export const fictionalUserIds = [
  'june',
  'otto',
  'pia',
  'ravi',
  'mei',
  'leo',
  'dora',
  'sam',
] as const;
export type FictionalUserId = (typeof fictionalUserIds)[number];

export interface CommunityTexts {
  /**
   * Titles of payments for new posts and new comments. The user's payment history shows these
   * titles unchanged, so translate them here.
   */
  bills: { posts: string; comments: string };
  names: Record<FictionalUserId, string>;
  /** Used instead of a name in `names` that is too similar to the role's name. */
  substituteNames: [string, string];
  /**
   * Posts with their comments. Each line begins with the id of its author, or with "role" if the
   * role writes it. "{name}" stands for the role's name.
   */
  threads: string;
  /** Comments that fit any post. */
  generalComments: string[];
}

export interface PostOrComment {
  author: FictionalUserId | 'role';
  text: string;
}

export interface PostWithComments extends PostOrComment {
  comments: PostOrComment[];
}

function parsePostOrComment(line: string): PostOrComment {
  const [, by, text] = /^(?:- )?(\w+): (.+)$/.exec(line) ?? [];
  if (!by || !text) throw new Error(`This line has no author or no text: ${line}`);
  return { author: by as PostOrComment['author'], text };
}

export const parsePostsWithComments = (text: string): PostWithComments[] =>
  text
    .trim()
    .split('\n\n')
    .map((thread) => {
      const [post = '', ...comments] = thread.split('\n');
      return { ...parsePostOrComment(post), comments: comments.map(parsePostOrComment) };
    });
