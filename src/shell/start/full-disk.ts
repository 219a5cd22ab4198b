import { tellFullDisk } from '@/core/files/disk-full'
import { scriptErrors } from '@/platform/script-errors'

// While the disk is full, a phone's database throws, mostly where the user was saving something.
scriptErrors.settle(tellFullDisk)
