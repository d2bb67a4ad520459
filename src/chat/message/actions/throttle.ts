/** Runs at the first call and once more at the end of a pause in which it was called again. */
export function throttle<Args extends unknown[]>(run: (...args: Args) => void, pause: number) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let due: Args | undefined;
  const rest = () => {
    timer = setTimeout(() => {
      timer = undefined;
      if (!due) return;
      run(...due);
      due = undefined;
      rest();
    }, pause);
  };
  return {
    call(...args: Args): void {
      if (timer) {
        due = args;
        return;
      }
      run(...args);
      rest();
    },
    /** What is still to come does not come. */
    cancel(): void {
      clearTimeout(timer);
      timer = undefined;
      due = undefined;
    },
  };
}
