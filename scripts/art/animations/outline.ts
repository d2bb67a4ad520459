/*
 * Turns the text of an SVG path into the vertices and tangents that a Lottie shape stores. Each
 * command extends the newest outline in absolute coordinates, and a shared pen position links one
 * command to the next. Only at the end are control points made relative to their vertices.
 */
import type { BezierPath } from '../../../src/chat/easter-eggs/player/lottie';

type Point = [x: number, y: number];

interface Node {
  at: Point;
  into: Point;
  out: Point;
}

const round = (value: number) => Math.round(value * 100) / 100;
const subtract = ([x, y]: Point, [dx, dy]: Point): Point => [round(x - dx), round(y - dy)];

/** Number of parameters of each path command. */
const PARAMETER_COUNTS: Record<string, number> = { M: 2, L: 2, H: 1, V: 1, C: 6, S: 4, Z: 0 };

/** Converts an SVG path to Bézier curves. Arcs are not supported. */
export function readPath(d: string): BezierPath[] {
  const outlines: { nodes: Node[]; isClosed: boolean }[] = [];
  let [x, y] = [0, 0];

  const draw = (command: string, numbers: number[]) => {
    const isRelative = command === command.toLowerCase();
    // Numbers alternate between x and y, so even indexes are offset by the pen's x and odd ones by
    // its y. From (10, 20), "l5 5" leads to (15, 25).
    const absolute = (value: number, at: number) => value + (at % 2 === 0 ? x : y);
    const values = isRelative ? numbers.map(absolute) : numbers;
    const nodes = outlines.at(-1)?.nodes ?? [];
    const last = nodes.at(-1);
    const go = (out: Point, into: Point, at: Point) => {
      // The control point that leaves the previous vertex is known only now, so it is written back
      // into that node.
      if (last) last.out = out;
      nodes.push({ at, into, out: at });
      [x, y] = at;
    };
    const [a = 0, b = 0, c = 0, e = 0, f = 0, g = 0] = values;
    switch (command.toUpperCase()) {
      case 'M':
        outlines.push({ nodes: [{ at: [a, b], into: [a, b], out: [a, b] }], isClosed: false });
        [x, y] = [a, b];
        break;
      case 'L':
        go([x, y], [a, b], [a, b]);
        break;
      case 'H':
        go([x, y], [a, y], [a, y]);
        break;
      case 'V': {
        // A lone number has index 0, which would offset it by x, so the relative case adds y to
        // the raw number.
        const to = isRelative ? numbers[0]! + y : a;
        go([x, y], [x, to], [x, to]);
        break;
      }
      case 'C':
        go([a, b], [c, e], [f, g]);
        break;
      case 'S':
        // In the path command "S", the first control point is the mirror image of the previous
        // control point.
        go(last ? [2 * x - last.into[0], 2 * y - last.into[1]] : [x, y], [a, b], [c, e]);
        break;
      default:
        outlines.at(-1)!.isClosed = true;
        [x, y] = nodes[0]!.at;
    }
  };

  for (const [, command, text] of d.matchAll(/([a-z])([^a-z]*)/gi)) {
    const numbers = (text!.match(/-?(?:\d+\.?\d*|\.\d+)/g) ?? []).map(Number);
    const length = PARAMETER_COUNTS[command!.toUpperCase()];
    if (length === undefined) throw new Error(`No such command here: ${command}`);
    draw(command!, numbers.splice(0, length));
    while (numbers.length) draw(command!, numbers.splice(0, length));
  }
  return outlines.map(toBezier);
}

function toBezier({ nodes, isClosed }: { nodes: Node[]; isClosed: boolean }): BezierPath {
  const [first, last] = [nodes[0]!, nodes.at(-1)!];
  // A closed path whose last curve returns to the start, like the heart, holds that vertex twice.
  // The copy is dropped, but its incoming control point moves to the first node, or the closing
  // curve would lose its shape.
  const isDouble = isClosed && nodes.length > 1 && first.at.join() === last.at.join();
  if (isDouble) {
    first.into = last.into;
    nodes.pop();
  }
  return {
    c: isClosed,
    v: nodes.map(({ at }) => at.map(round)),
    i: nodes.map(({ at, into }) => subtract(into, at)),
    o: nodes.map(({ at, out }) => subtract(out, at)),
  };
}
