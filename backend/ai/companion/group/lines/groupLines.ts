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
  /** Responds to another role's question to the user: "I wanted to ask that too, Noa." */
  asked: FivePhrases;
  /**
   * If Noa asks the user a question, and Mika responds with `asked` or `attend`, Noa can then say
   * `toAsked` to Mika: "We both have time, Mika."
   */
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
  /** Ends a round in which a role has asked the user a question: "No hurry." */
  closeAsked: FivePhrases;
  /** Ends a serious round in which no role has asked the user a question. */
  closeGently: FivePhrases;
  /** Ends a lighthearted round in which no role has asked the user a question. */
  closeLightly: FivePhrases;
  /** Evades a question that the role's persona does not answer. */
  evade: FivePhrases;
  /** Responds to a short answer, such as "yes", to a question that this role asked the user. */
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
