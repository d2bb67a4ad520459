export const AI_BEHAVIOR_CONFIG = {
  /**
   * Every `THINKING_INTERVAL` replies, the prompt also asks for thoughts (such as new memories) and
   * for reactions to moments (posts in the feed).
   */
  THINKING_INTERVAL: 3,
  /** The maximum total length of all memories in a prompt, in characters. */
  MEMORY_MAX_LENGTH: 500,
  /** The maximum age of the moments (posts in the feed) in a prompt, in days. */
  MOMENT_RECENT_DAYS: 3,
  /** The maximum number of moments (posts in the feed) by each author in a prompt. */
  MOMENT_MAX_COUNT: 5,
  /**
   * The number of stickers in a prompt. The app chooses them at random from the stickers that the
   * role can send.
   */
  STICKER_RANDOM_COUNT: 10,
  /**
   * The probability that a prompt lets the role send a sticker or a nudge (`TAP`). Depends on the
   * role's setting: "always" or "sometimes".
   */
  RANDOM_FILTER: {
    STICKER_ALWAYS: 1,
    STICKER_SOMETIMES: 0.3,
    TAP_ALWAYS: 1,
    TAP_SOMETIMES: 0.1,
  },
  /** How many times per day each role may perform an action. */
  RATE_LIMIT: {
    TRANSFER_DAILY: 20,
    TAP_DAILY: 10,
    RECALLED_DAILY: 1,
    WX_POST_DAILY: 3,
  },
  /**
   * Models rate some actions from 0 to 10. The app ignores actions with a lower score than the
   * values below.
   */
  SCORE_THRESHOLDS: {
    BAN_EXECUTE: 9,
    MEMORY_WRITE: 6,
  },
  DRAFT_POOL: {
    MAX_CAPACITY: 5,
    EXPIRY_HOURS: 12,
    /**
     * A draft of a moment (a post in the feed) with at least this score is published immediately.
     */
    DIRECT_PUBLISH_SCORE: 7,
    /**
     * When a role has `MAX_CAPACITY` drafts, the draft with the highest score is published if it
     * has at least this score.
     */
    MIN_PUBLISH_SCORE: 5,
    /** Roles that post often (frequency "always") need lower scores to publish a post. */
    DIRECT_PUBLISH_SCORE_ALWAYS: 6,
    MIN_PUBLISH_SCORE_ALWAYS: 4,
  },
  /**
   * The probability that the model must write a new memory and, within the role's daily limit, a
   * draft of a post. Applies only to one in every `THINKING_INTERVAL` prompts.
   */
  WX_POST_FREQUENCY: {
    ALWAYS: 0.48,
    SOMETIMES: 0.16,
  },
} as const;
