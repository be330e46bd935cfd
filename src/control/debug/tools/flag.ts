import type { DebugManager } from '../DebugManager';

type Flag = {
	[Name in keyof DebugManager]-?: DebugManager[Name] extends boolean ? Name : never;
}[keyof DebugManager];

/** For a tool that only sets a flag, which others read. */
export function flag(debug: DebugManager, name: Flag, onChange?: (isOn: boolean) => void) {
	const set = (isOn: boolean) => {
		debug[name] = isOn;
		onChange?.(isOn);
	};
	return { onAdd: () => set(true), onRemove: () => set(false) };
}
