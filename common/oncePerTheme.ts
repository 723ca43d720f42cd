/** Makes the hook that builds something from a theme once, and hands the same result to every view under it. */
export function oncePerTheme<Theme extends object, Built>(
  useTheme: () => { theme: Theme },
  build: (theme: Theme) => Built,
) {
  const built = new WeakMap<Theme, Built>();
  // biome-ignore lint/correctness/noComponentHookFactories: called once, while a module loads
  return function useBuilt(): Built {
    const { theme } = useTheme();
    if (!built.has(theme)) built.set(theme, build(theme));
    return built.get(theme) as Built;
  };
}
