import type { DebugTool } from '../panel/tool';

/** The panel shows them again when it is opened anew. */
const numbers = new Map<string, number>();

/** For a tool with a number. `apply` gets each new one while the tool is on, and nothing when it goes off. */
export function withNumber(
	name: string,
	first: number,
	unit: string,
	apply: (value: number | undefined) => void,
	min = 0,
): Pick<DebugTool, 'name' | 'input' | 'onAdd' | 'onRemove'> {
	let isOn = false;
	const current = () => numbers.get(name) ?? first;
	return {
		name,
		input: {
			value: current(),
			min,
			unit,
			onChange(value) {
				numbers.set(name, value);
				if (isOn) apply(value);
			},
		},
		onAdd() {
			isOn = true;
			apply(current());
		},
		onRemove() {
			isOn = false;
			apply(undefined);
		},
	};
}
