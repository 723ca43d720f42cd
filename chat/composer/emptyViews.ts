/** Stands after the input box, for an app to fill. */
export const MessageComposerTrailingView = () => null;

/** An entry of the registry for an app's own `Input` to place; no view of the kit does. */
export const MessageInputLeadingView = () => null;

/** An entry of the registry for an app's own `Input` to place; no view of the kit does. */
export const MessageInputFooterView = () => null;
