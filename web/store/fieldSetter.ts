/** Makes actions that set one field each: `const set = fieldSetter(state)`, then `setQuery: set('query')`. */
export const fieldSetter =
  <State extends object>(state: State) =>
  <Name extends keyof State>(name: Name) =>
  (value: State[Name]): void =>
    void (state[name] = value)
