/** The page grid, where the client draws the pages from their objects and shows the grid itself. It doesn't yet. */
export class PageGridSettings {
	static readonly showCommand = '.vyx:GridVisible';

	/** Whether the client has the say about the command. */
	static givesTheState(_command: string): boolean {
		return false;
	}
}
