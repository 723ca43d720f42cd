/*
 * Draws the default icons at 16 and 24 points, then enlarged to 64 with their names as captions.
 */
import { DEFAULT_COMPONENTS, useTheme } from '../../chat';
import { Captioned, State, States } from '../States';

/**
 * Sorted once at load, by name. `Object.entries` returns a new array, so sorting it in place
 * leaves the icon set itself untouched.
 */
const icons = Object.entries(DEFAULT_COMPONENTS.icons).sort(([a], [b]) => a.localeCompare(b));

export default function Icons() {
  const { textPrimary } = useTheme().theme.semantics;
  return (
    <States>
      {[16, 24].map((size) => (
        <State key={size} name={`${size} points`} row>
          {icons.map(([name, Icon]) => (
            <Icon key={name} size={size} stroke={textPrimary} />
          ))}
        </State>
      ))}
      <State name="Enlarged" row>
        {icons.map(([name, Icon]) => (
          <Captioned caption={name} key={name} width={80}>
            <Icon size={64} stroke={textPrimary} />
          </Captioned>
        ))}
      </State>
    </States>
  );
}
