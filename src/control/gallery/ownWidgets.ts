/** Widgets of the bar that the client fills by itself, by their ids: what people do there isn't for the engine. */

export const ownWidgets = new Map<string, (event: string, data: unknown) => void>();
