type FivePhrases = [string, string, string, string, string];

/**
 * Lines that roles say to each other in a group. "{name}" is another role, and "|" separates
 * sentences. All languages have lines with the same meaning at the same index.
 */
export interface GroupChatPhrases {
  /** Adds a remark to another role's answer. */
  add: FivePhrases;
  /** Adds a remark to another role's answer to a sad user. */
  support: FivePhrases;
  /**
   * `asked` supports another role's question to the user, such as "I wanted to ask that too".
   * `toAsked` is how the other role responds to `asked` or `attend`.
   */
  asked: FivePhrases;
  toAsked: FivePhrases;
  /** After another role has asked the user a question, says that this role is listening, too. */
  attend: FivePhrases;
  /**
   * `agree` supports what another role has kindly said to the user. `toAgree` is how the other role
   * responds to `agree`.
   */
  agree: FivePhrases;
  toAgree: FivePhrases;
  /**
   * `tease` makes fun of another role's charming answer. `toTease` is how the other role responds to
   * `tease`.
   */
  tease: FivePhrases;
  toTease: FivePhrases;
  /**
   * Lines that end a round. If the member {name} has just asked the user a question, `closeAsked`
   * is used.
   */
  closeAsked: FivePhrases;
  closeGently: FivePhrases;
  closeLightly: FivePhrases;
  /** Evades a question that the role's persona does not answer. */
  evade: FivePhrases;
  /** Responds to the user's short answer to this role's question. */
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
