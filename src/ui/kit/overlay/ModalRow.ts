/** Longer than a modal needs to appear or to go, for when nothing more is heard of it. */
const PATIENCE_MS = { animated: 700, atOnce: 100 };
/** What the system has not shown after so many steps, it never will. */
const REFUSED = { steps: 4, stepMs: 500 };

interface Turn {
  show: (isShown: boolean) => void;
  patience: number;
  state: 'waiting' | 'coming' | 'there' | 'going' | 'gone';
  isDone: boolean;
  /** What waits until it has gone. */
  next: (() => void)[];
}

/** Those that the user sees now; the last one stands on top. */
const open: Turn[] = [];

/**
 * Modals that stand beside one another. An iPhone shows one of them at a time: another one that opens
 * meanwhile, or while the first is still on its way, never appears, and one that closes on its way in
 * stays for ever. So each waits for its turn, and goes only when it has come. None appears beside a
 * sheet of the system's own either, such as the album; that one is asked for again until it does.
 */
export class ModalRow {
  private readonly turns: Turn[] = [];

  /** Has it shown when it may come, and gives what lets it go again. */
  join(show: Turn['show'], isAnimated: boolean): () => void {
    const patience = isAnimated ? PATIENCE_MS.animated : PATIENCE_MS.atOnce;
    const turn: Turn = { show, patience, state: 'waiting', isDone: false, next: [] };
    this.turns.push(turn);
    this.begin();
    return () => {
      turn.isDone = true;
      if (turn.state === 'waiting') this.end(turn);
      if (turn.state === 'there') this.leave(turn);
      // Of one whose owner has gone, nothing more is heard.
      if (turn.state === 'coming') setTimeout(() => this.arrive(turn), PATIENCE_MS.atOnce);
    };
  }

  /** The system says that the modal is there. */
  hasCome(show: Turn['show']): void {
    const turn = this.turns[0];
    if (turn?.show === show) this.arrive(turn);
  }

  /** The system says that the modal has gone. */
  hasGone(show: Turn['show']): void {
    const turn = this.turns[0];
    if (turn?.show === show && turn.state === 'going') this.end(turn);
  }

  /** The modal has come, and nobody has let it go yet. */
  isUp(show: Turn['show']): boolean {
    const turn = this.turns[0];
    return turn?.show === show && turn.state === 'there';
  }

  /** Nothing stands here, nor waits. */
  isEmpty(): boolean {
    return this.turns.length === 0;
  }

  private begin(): void {
    const turn = this.turns[0];
    if (turn?.state !== 'waiting') return;
    turn.state = 'coming';
    open.push(turn);
    turn.show(true);
    this.watch(turn, REFUSED.steps);
  }

  /** In steps, between which a busy app still hears that the modal has come. */
  private watch(turn: Turn, steps: number): void {
    setTimeout(() => {
      if (turn.state !== 'coming' || turn.isDone) return;
      if (steps > 1) this.watch(turn, steps - 1);
      else this.askAgain(turn);
    }, REFUSED.stepMs);
  }

  private askAgain(turn: Turn): void {
    turn.show(false);
    turn.state = 'waiting';
    open.splice(open.indexOf(turn), 1);
    setTimeout(() => this.begin(), PATIENCE_MS.atOnce);
  }

  private arrive(turn: Turn): void {
    if (turn.state !== 'coming') return;
    turn.state = 'there';
    if (turn.isDone) this.leave(turn);
  }

  private leave(turn: Turn): void {
    turn.state = 'going';
    turn.show(false);
    setTimeout(() => this.end(turn), turn.patience);
  }

  private end(turn: Turn): void {
    if (turn.state === 'gone') return;
    turn.state = 'gone';
    this.turns.splice(this.turns.indexOf(turn), 1);
    if (open.includes(turn)) open.splice(open.indexOf(turn), 1);
    turn.next.forEach((act) => act());
    this.begin();
  }
}

/** Acts when the modal that is on top now has gone. */
export function onceTopHasGone(act: () => void): void {
  const top = open.at(-1);
  if (top) top.next.push(act);
  else act();
}
