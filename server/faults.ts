/** A fault that a test can set for a call. */
export type Fault =
  /** The server carries the call out, but the answer is lost. */
  | { kind: 'lose answer' }
  /** The connection breaks before the server handles the call. */
  | { kind: 'lose request' }
  | { kind: 'refuse'; status: number; code: string; detail?: string | number }
  /** Some other answer, such as the sign-in page of a hotel's network. */
  | { kind: 'page'; status: number; type: string; body: string }
  | { kind: 'delay'; ms: number }
  | { kind: 'hold'; until: Promise<void>; arrived: () => void };

interface Rule {
  matches: (method: string, path: string) => boolean;
  left: number;
  fault: Fault;
}

/**
 * The calls that a fault affects: 'POST /chats/lobby/messages', or with a name for any part of the
 * path, 'POST /chats/:id/messages'; '*' is every call. Queries are ignored.
 */
export type CallPattern = string;

export function callMatcher(pattern: CallPattern): (method: string, path: string) => boolean {
  if (pattern === '*') return () => true;
  const [method, path = ''] = pattern.split(' ');
  const parts = path.split('/').map((part) => (part.startsWith(':') ? null : part));
  return (m, p) => {
    const given = p.split('/');
    if (m !== method || given.length !== parts.length) return false;
    return parts.every((part, i) => part === null || part === decodeURIComponent(given[i]!));
  };
}

export class Faults {
  #rules: Rule[] = [];

  /** Applies the fault to the next `times` matching calls. The result removes it early. */
  add(pattern: CallPattern, times: number, fault: Fault): () => void {
    const rule = { matches: callMatcher(pattern), left: times, fault };
    this.#rules.push(rule);
    return () => {
      rule.left = 0;
    };
  }

  next(method: string, path: string): Fault | undefined {
    this.#rules = this.#rules.filter((rule) => rule.left > 0);
    const rule = this.#rules.find((candidate) => candidate.matches(method, path));
    if (rule) rule.left -= 1;
    return rule?.fault;
  }

  clear() {
    this.#rules = [];
  }
}
