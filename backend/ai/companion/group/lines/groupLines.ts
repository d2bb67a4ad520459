type FivePhrases = [string, string, string, string, string];

/**
 * Lines that roles say to each other in a group. "{name}" is another role, and "|" separates
 * sentences. All languages have lines with the same meaning at the same index.
 */
export interface GroupChatPhrases {
  /** Adds a remark to another role's answer. */
  add: FivePhrases;
  /** Comforts a sad user after another role has done so, such as "I'm here too". */
  support: FivePhrases;
  /**
   * `asked` supports a question that another role has asked the user, such as "I wanted to ask
   * that, too". `toAsked` is that role's response to `asked` or `attend`.
   */
  asked: FivePhrases;
  toAsked: FivePhrases;
  /**
   * After another role has asked the user a question, assures the user that this role is listening,
   * too.
   */
  attend: FivePhrases;
  /**
   * `agree` supports what another role has kindly said to the user. `toAgree` is that role's
   * response to the support.
   */
  agree: FivePhrases;
  toAgree: FivePhrases;
  /**
   * `tease` makes fun of another role's charming answer to the user. `toTease` is that role's
   * response to the joke.
   */
  tease: FivePhrases;
  toTease: FivePhrases;
  /**
   * Lines that end a round: `closeAsked` after another role's question to the user, `closeLightly`
   * in a cheerful conversation, and `closeGently` in all other cases.
   */
  closeAsked: FivePhrases;
  closeGently: FivePhrases;
  closeLightly: FivePhrases;
  /** Evades a question that the role's persona does not answer. */
  evade: FivePhrases;
  /** Said after the user has briefly answered a question of this role. */
  forAnswerToRole: FivePhrases;
  /** Lines with which a role responds to a new fact about the user. */
  learned: FivePhrases;
  /**
   * Lines for the first round of a new group: `arrive` begins the round, `meet` greets the previous
   * speaker, `settle` ends the round.
   */
  arrive: FivePhrases;
  meet: FivePhrases;
  settle: FivePhrases;
}
