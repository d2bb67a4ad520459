type FiveLines = [string, string, string, string, string];

/**
 * Lines that roles say to each other in a group. "{name}" is another role, and "|" separates
 * sentences. All languages have lines with the same meaning at the same index.
 */
export interface GroupLines {
  /** Adds a remark to another role's answer. */
  add: FiveLines;
  /** Adds a remark to another role's answer if the user is sad. */
  support: FiveLines;
  /** `asked` supports another role's question to the user. `toAsked` is that role's response. */
  asked: FiveLines;
  toAsked: FiveLines;
  /** Used after another role's question to the user. Says that this role is listening, too. */
  attend: FiveLines;
  /** `agree` supports another role's kind words. `toAgree` is that role's response. */
  agree: FiveLines;
  toAgree: FiveLines;
  /** `tease` makes fun of another role's charming answer. `toTease` is that role's response. */
  tease: FiveLines;
  toTease: FiveLines;
  /**
   * Lines that end a round. `closeAsked` is for rounds in which {name} has asked the user a
   * question.
   */
  closeAsked: FiveLines;
  closeGently: FiveLines;
  closeLightly: FiveLines;
  /** Evades a question that the role's persona does not answer. */
  evade: FiveLines;
  /** Responds to the user's short answer to this role's question. */
  forAnswerToRole: FiveLines;
  /** Responds to a new fact about the user. */
  learned: FiveLines;
  /**
   * Lines for the first round of a new group: `arrive` begins the round, `meet` greets the previous
   * speaker, `settle` ends the round.
   */
  arrive: FiveLines;
  meet: FiveLines;
  settle: FiveLines;
}
