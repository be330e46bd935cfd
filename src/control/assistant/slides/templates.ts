export interface DesignTemplate {
	name: string;
	/** A `data:` address. */
	thumbnail?: string;
}
