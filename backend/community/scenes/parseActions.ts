import type { FictionalUserId } from '../texts';

/**
 * Parts of sentences that are combined into new posts: a time, a place, a person, what they do, and
 * what the author thinks of that.
 */
export interface CommunityScenes {
  times: string[];
  places: string[];
  people: string[];
  /** Everyday actions to post about, each with comments that fit any author. */
  actions: string;
  /** "{name}" stands for the role's name. */
  asides: Record<FictionalUserId | 'role', string[]>;
  confessions: {
    /** Introductions for a fact that the role tells about itself. */
    leads: string[];
    replies: string[];
  };
}

export interface CommunityAction {
  text: string;
  comments: string[];
}

export const parseActions = (deeds: string): CommunityAction[] =>
  deeds
    .trim()
    .split('\n\n')
    .map((action) => {
      const [text = '', ...comments] = action.split('\n');
      return { text, comments: comments.map((comment) => comment.replace(/^- /, '')) };
    });
