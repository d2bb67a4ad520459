/** The neighbours who live in the community of every role. */
export const neighbourIds = ['june', 'otto', 'pia', 'ravi', 'mei', 'leo', 'dora', 'sam'] as const;
export type NeighbourId = (typeof neighbourIds)[number];

export interface CommunityLines {
  /** Titles for the list of bills, which the app shows unchanged. */
  bills: { posts: string; comments: string };
  names: Record<NeighbourId, string>;
  /** Names that replace those of neighbours who share a name with the role. */
  substituteNames: [string, string];
  /**
   * Posts with their comments. Each line begins with its author, where "role" is the role that the
   * community belongs to. "{name}" stands for the role's name.
   */
  threads: string;
  /** Comments that fit any post. */
  generalComments: string[];
}

export interface Line {
  author: NeighbourId | 'role';
  text: string;
}

export interface Thread extends Line {
  comments: Line[];
}

function parseLine(line: string): Line {
  const [, by, text] = /^(?:- )?(\w+): (.+)$/.exec(line) ?? [];
  if (!by || !text) throw new Error(`Nobody says this: ${line}`);
  return { author: by as Line['author'], text };
}

export const parseThreads = (talk: string): Thread[] =>
  talk
    .trim()
    .split('\n\n')
    .map((thread) => {
      const [post = '', ...comments] = thread.split('\n');
      return { ...parseLine(post), comments: comments.map(parseLine) };
    });
