/** The neighbours who live in the community of every role. */
export const neighbourIds = ['june', 'otto', 'pia', 'ravi', 'mei', 'leo', 'dora', 'sam'] as const;
export type NeighbourId = (typeof neighbourIds)[number];

export interface CommunityLines {
  /** Titles for the list of bills, which the app shows unchanged. */
  bills: { posts: string; comments: string };
  names: Record<NeighbourId, string>;
  /** Names that replace those of neighbours who share a name with the role. */
  newcomers: [string, string];
  /**
   * Posts with their comments. Each line begins with its author, where "role" is the role that the
   * community belongs to. "{name}" stands for the role's name.
   */
  talk: string;
  /** Comments that fit any post. */
  more: string[];
}

export interface Line {
  by: NeighbourId | 'role';
  text: string;
}

export interface Thread extends Line {
  comments: Line[];
}

function readLine(line: string): Line {
  const [, by, text] = /^(?:- )?(\w+): (.+)$/.exec(line) ?? [];
  if (!by || !text) throw new Error(`Nobody says this: ${line}`);
  return { by: by as Line['by'], text };
}

export const readTalk = (talk: string): Thread[] =>
  talk
    .trim()
    .split('\n\n')
    .map((thread) => {
      const [post = '', ...comments] = thread.split('\n');
      return { ...readLine(post), comments: comments.map(readLine) };
    });
