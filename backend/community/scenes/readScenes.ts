import type { NeighbourId } from '../lines';

/**
 * What can be put together to posts that nobody has read yet: a time, a place, who is there, what
 * they do, and what the one who tells of it says to that.
 */
export interface CommunityScenes {
  times: string[];
  places: string[];
  who: string[];
  /** Each with what others can say about it, whoever does it. */
  deeds: string;
  /** "{name}" stands for the role's name. */
  asides: Record<NeighbourId | 'role', string[]>;
  confessions: {
    /** How the role begins to tell something about itself. */
    leads: string[];
    replies: string[];
  };
}

export interface Deed {
  text: string;
  comments: string[];
}

export const readDeeds = (deeds: string): Deed[] =>
  deeds
    .trim()
    .split('\n\n')
    .map((deed) => {
      const [text = '', ...comments] = deed.split('\n');
      return { text, comments: comments.map((comment) => comment.replace(/^- /, '')) };
    });
