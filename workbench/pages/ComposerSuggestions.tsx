/*
 * Shows the suggestions that the composer offers for mentions, emojis and commands. Each stage
 * types a text that ends in an unfinished trigger.
 */
import { ComposerStage, type ComposerStageProps, type } from '../ComposerStage';
import { States } from '../States';

const STAGES: ComposerStageProps[] = [
  { name: 'Everyone', headroom: 256, prepare: type('Ask @') },
  { name: 'Part of a name', headroom: 176, prepare: type('Ask @gr') },
  { name: 'Emojis', headroom: 256, prepare: type('Thank you :hea') },
  { name: 'Commands', headroom: 160, prepare: type('/') },
];

export default function ComposerSuggestions() {
  return (
    <States>
      {STAGES.map((stage) => (
        <ComposerStage key={stage.name} {...stage} />
      ))}
    </States>
  );
}
