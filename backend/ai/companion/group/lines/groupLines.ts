type FiveLines = [string, string, string, string, string];

/**
 * What roles say to each other in a group, besides their answers to the user. "{name}" is another
 * role, and "|" separates sentences. All languages have lines with the same meaning at the same
 * index.
 */
export interface GroupLines {
  /** Joins in after another role's answer to the user. */
  add: FiveLines;
  /** Joins in after another role's answer to a user who has a hard time. */
  support: FiveLines;
  /** `asked` supports another role's question to the user. `toAsked` is that role's response. */
  asked: FiveLines;
  toAsked: FiveLines;
  /** Tells the user that this role is listening, after another role's question. */
  attend: FiveLines;
  /** `agree` supports another role's kind words. `toAgree` is that role's response. */
  agree: FiveLines;
  toAgree: FiveLines;
  /** `tease` makes fun of another role's charming answer. `toTease` is that role's response. */
  tease: FiveLines;
  toTease: FiveLines;
  /** These end a round. After `closeAsked`, the user can answer {name}'s question. */
  closeAsked: FiveLines;
  closeGently: FiveLines;
  closeLightly: FiveLines;
  /** Evades a question about the role that its persona does not answer. */
  evade: FiveLines;
  /** Responds to a short answer to the role's question. */
  forAnswerToRole: FiveLines;
  /** Responds to a new fact about the user. */
  learned: FiveLines;
  /**
   * The first round of a new group: `arrive` comes first, `meet` greets the role before, `settle`
   * ends the round.
   */
  arrive: FiveLines;
  meet: FiveLines;
  settle: FiveLines;
}
