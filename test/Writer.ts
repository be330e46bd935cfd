/**
 * Somebody who only writes in the text while others do what a flow is about. There is no page, which would cost as
 * much as the flow itself.
 */

import { TestClient } from '../server/TestClient';
import { vyxCommandResult } from '../src/protocol/commands';
import { invalidateCursor } from '../src/protocol/cursors';
import { key, textInput, vyx } from '../src/protocol/input';
import { VYXKey } from '../src/protocol/keys';
import { VYXModifier } from '../src/protocol/modifiers';

const codes = {
	ArrowDown: VYXKey.DOWN,
	ArrowRight: VYXKey.RIGHT,
	End: VYXKey.END,
	Enter: VYXKey.RETURN,
	'Control+End': VYXKey.END | VYXModifier.CTRL,
	'Control+Home': VYXKey.HOME | VYXModifier.CTRL,
};

export class Writer {
	private constructor(private readonly client: TestClient) {}

	static async join(server: string, document: string, user: string): Promise<Writer> {
		return new Writer(await TestClient.open(server, `samples/${document}?username=${user}`));
	}

	/** A letter at a time, each when the server has answered the one before. */
	async type(text: string): Promise<void> {
		for (const letter of text) {
			if (letter === '\n') await this.press('Enter');
			else await this.answered(this.client.input(textInput, { id: '0', text: letter }));
		}
	}

	async press(...keys: (keyof typeof codes)[]): Promise<void> {
		for (const name of keys) {
			await this.answered(this.client.input(key, { type: 'input', char: 0, key: codes[name] }));
		}
	}

	/** Gives whether the command has done something. */
	async run(command: string, args?: object): Promise<boolean> {
		this.client.send(vyx.write({ command, arguments: args }));
		const [name] = command.split('?');
		return (
			(await this.client.next(vyxCommandResult, ({ commandName }) => commandName === name)).success === true
		);
	}

	leave(): void {
		this.client.leave();
	}

	private async answered(sequence: number): Promise<void> {
		await this.client.next(invalidateCursor, ({ inputSequence }) => inputSequence === sequence);
	}
}
