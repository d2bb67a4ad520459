type FiveLines = [string, string, string, string, string];

/**
 * Lines that roles say to each other in a group. "{name}" is another role, and "|" separates
 * sentences. All languages have lines with the same meaning at the same index.
 */
export interface GroupLines {
  /** Adds a remark to another role's answer. */
  add: FiveLines;
  /** Adds a remark to another role's answer to a sad user. */
  support: FiveLines;
  /**
   * `asked` supports another role's question to the user, such as "I wanted to ask that too".
   * `toAsked` is how the other role responds to `asked` or `attend`.
   */
  asked: FiveLines;
  toAsked: FiveLines;
  /** After another role has asked the user a question, says that this role is listening, too. */
  attend: FiveLines;
  /**
   * `agree` supports what another role has kindly said to the user. `toAgree` is how the other role
   * responds to `agree`.
   */
  agree: FiveLines;
  toAgree: FiveLines;
  /**
   * `tease` makes fun of another role's charming answer. `toTease` is how the other role responds to
   * `tease`.
   */
  tease: FiveLines;
  toTease: FiveLines;
  /**
   * Lines that end a round. If the member {name} has just asked the user a question, `closeAsked`
   * is used.
   */
  closeAsked: FiveLines;
  closeGently: FiveLines;
  closeLightly: FiveLines;
  /** Evades a question that the role's persona does not answer. */
  evade: FiveLines;
  /** Responds to the user's short answer to this role's question. */
  forAnswerToRole: FiveLines;
  /** Lines with which a role responds to a new fact about the user. */
  learned: FiveLines;
  /**
   * Lines for the first round of a new group: `arrive` begins the round, `meet` greets the previous
   * speaker, `settle` ends the round.
   */
  arrive: FiveLines;
  meet: FiveLines;
  settle: FiveLines;
}
