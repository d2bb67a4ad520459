/** Those who live around every role, whoever it is. */
export const neighbourIds = ['june', 'otto', 'pia', 'ravi', 'mei', 'leo', 'dora', 'sam'] as const;
export type NeighbourId = (typeof neighbourIds)[number];

export interface CommunityLines {
  /** What stands on the bill; the app shows it as it is. */
  bills: { posts: string; comments: string };
  names: Record<NeighbourId, string>;
  /** Who lives there instead of those who share a name with the role. */
  newcomers: [string, string];
  /**
   * Posts with what others say about them. A line begins with who speaks, "role" being the one
   * whose community it is; "{name}" stands for its name.
   */
  talk: string;
  /** What can be said about any post. */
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
