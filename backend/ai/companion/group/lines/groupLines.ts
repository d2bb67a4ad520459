type FivePhrases = [string, string, string, string, string];

/**
 * Lines that roles say to each other in a group. "{name}" is another role, and "|" separates
 * sentences. All languages have lines with the same meaning at the same index.
 */
export interface GroupChatPhrases {
  /** Adds a remark to another role's answer. */
  add: FivePhrases;
  /** Comforts a sad user whom another role has already comforted: "I'm here too." */
  support: FivePhrases;
  /**
   * If Noa asks the user a question, Mika can say `asked`: "I wanted to ask that too, Noa." Noa
   * then replies with `toAsked`: "Good that you're here, Mika."
   */
  asked: FivePhrases;
  toAsked: FivePhrases;
  /**
   * After another role has asked the user a question, assures the user that this role is listening,
   * too.
   */
  attend: FivePhrases;
  /**
   * If Noa says something kind to the user, Mika can say `agree`: "Noa said it better than I
   * could." Noa then replies with `toAgree`: "Thank you, Mika."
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
   * The last line of a round: `closeAsked` ("No hurry") if the user still has to answer a role's
   * question, `closeLightly` after jokes, and `closeGently` in all other cases.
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
